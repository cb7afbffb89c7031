import type { OutboxOperation } from '../outbox.ts';

/** What somebody can decide about a change that the server did not take. */
export type IssueAction = 'keepServer' | 'retry' | 'discard';

/** In the order in which they are offered. */
export function issueActionsFor({ state, op }: Pick<OutboxOperation, 'state' | 'op'>): IssueAction[] {
  if (state === 'blocked') return ['discard'];
  if (state === 'rejected' && op === 'create') return ['retry', 'discard'];
  return state === 'rejected' || state === 'conflict' ? ['keepServer', 'retry'] : [];
}
