import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import type { PartialRow } from '#core/db/table.ts';
import type { cases } from '#core/db/tables/cases.ts';
import { begunAnew } from '#core/sync/next-visit.ts';

/** The times that belong to a new status. Reopening a repair also clears what else its row told of the last visit. */
export function statusTimes(to: CaseStatus, at: number, userId: string | null): PartialRow<typeof cases> {
  if (to === 'inspected') return { inspectedAt: at };
  if (to === 'completed') return { completedAt: at };
  if (to === 'ready_for_pickup') return { readyAt: at };
  if (isClosedStatus(to)) return { closedAt: at, outcome: to, closedBy: userId };
  return to === 'pending' ? begunAnew() : {};
}
