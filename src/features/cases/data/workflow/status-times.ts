import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import type { PartialRow } from '#core/db/table.ts';
import type { cases } from '#core/db/tables/cases.ts';

/**
 * The times that belong to a new status. Reopening a repair clears them, and what else its row told of the last visit: the promised
 * date, estimate, fees, discount, urgency and remark.
 */
export function statusTimes(to: CaseStatus, at: number, userId: string | null): PartialRow<typeof cases> {
  if (to === 'inspected') return { inspectedAt: at };
  if (to === 'completed') return { completedAt: at };
  if (to === 'ready_for_pickup') return { readyAt: at };
  if (isClosedStatus(to)) return { closedAt: at, outcome: to, closedBy: userId };
  if (to !== 'pending') return {};
  const open = { closedAt: null, outcome: null, closedBy: null, promisedAt: null, estimatedPrice: null };
  const free = { extraFeeLines: null, extraFees: 0, storageFee: 0 };
  const undiscounted = { discountAmount: 0, discountPercentBp: null, discountReason: null };
  const asUsual = { ...free, ...undiscounted, priority: 'normal', intakeNotes: null } as const;
  return { ...open, ...asUsual, inspectedAt: null, completedAt: null, readyAt: null };
}
