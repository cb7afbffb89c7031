import type { Container } from '#core/providers/index.ts';
import { offerCaseMessage } from '#features/messages/index.ts';
import { type CaseDetail, caseDetailProvider } from '../../data/detail/case-detail.ts';
import { newsSince } from '../../data/message-for-status.ts';

/** Does something with a repair, and offers to tell its customer what came of it. */
export async function tellingNews(
  container: Container,
  before: CaseDetail,
  work: () => Promise<unknown>,
): Promise<void> {
  await work();
  const { id } = before.summary;
  const after = await container.load(caseDetailProvider(id));
  const event = after && newsSince(before, after);
  if (event) void offerCaseMessage(container, id, event);
}
