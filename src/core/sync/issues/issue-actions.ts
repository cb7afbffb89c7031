import { isRefused, type OutboxOperation } from '../outbox.ts';

/** What somebody can decide about an action that the server did not take. */
export type IssueAction = 'keepServer' | 'retry' | 'discard';

/** In the order in which they are offered. They hold for all that the action wrote. */
export function issueActionsFor(
  operations: readonly Pick<OutboxOperation, 'state' | 'op'>[],
): readonly IssueAction[] {
  const refused = operations.filter(isRefused);
  if (refused.length === 0) return operations.some(({ state }) => state === 'blocked') ? ['discard'] : [];
  // There is no other version of what nobody else knows.
  const isNew = refused.every(({ state, op }) => state === 'rejected' && op === 'create');
  return isNew ? ['retry', 'discard'] : ['keepServer', 'retry'];
}
