import { isRefused, type OutboxOperation } from '../outbox.ts';

/** What somebody can decide about an action that the server did not take. */
export type IssueAction = 'keepServer' | 'retry' | 'discard';

/** The answers to offer, in this order. They apply to everything that the action wrote. */
export function issueActionsFor(
  operations: readonly Pick<OutboxOperation, 'state' | 'op'>[],
): readonly IssueAction[] {
  const refused = operations.filter(isRefused);
  if (refused.length === 0) return operations.some(({ state }) => state === 'blocked') ? ['discard'] : [];
  // The server has no version of its own to keep: it never had these rows.
  const isNew = refused.every(({ state, op }) => state === 'rejected' && op === 'create');
  return isNew ? ['retry', 'discard'] : ['keepServer', 'retry'];
}
