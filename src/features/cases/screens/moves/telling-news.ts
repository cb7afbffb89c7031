import type { Container } from '#core/providers/index.ts';
import { offerCaseMessage } from '#features/messages/index.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { newsSince } from '../../data/message-for-status.ts';

/**
 * Saves a change to a repair, then offers to write to the customer if there is news for them. Changes that colleagues
 * made earlier are not announced again.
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
  // Not awaited: the form's dialog should close before the offer appears.
  if (before) void offerNews(container, before);
  return result;
}

async function offerNews(container: Container, before: CaseDetail): Promise<void> {
  const { id } = before.summary;
  const after = await container.load(caseDetailProvider(id));
  const event = after && newsSince(before, after);
  if (event) await offerCaseMessage(container, id, event);
}
