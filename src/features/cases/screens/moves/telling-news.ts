import type { Container } from '#core/providers/index.ts';
import { offerCaseMessage } from '#features/messages/index.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { newsSince } from '../../data/message-for-status.ts';

/**
 * Writes a step of a repair, and offers to tell its customer what came of it. Steps that others took before are theirs to
 * tell.
 *
 *     save: (found) => tellingNews(container, repair.id, () => writer.transaction(saveDiagnosis, found)),
 */
export async function tellingNews<T>(
  container: Container,
  caseId: string,
  write: () => Promise<T>,
): Promise<T> {
  const before = await container.load(caseDetailProvider(caseId));
  const result = await write();
  // What waits for the result, such as a dialog that closes, comes first.
  if (before) void offerNews(container, before);
  return result;
}

async function offerNews(container: Container, before: CaseDetail): Promise<void> {
  const { id } = before.summary;
  const after = await container.load(caseDetailProvider(id));
  const event = after && newsSince(before, after);
  if (event) await offerCaseMessage(container, id, event);
}
