import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

interface Removal {
  readonly status: string;
  /** How many devices the present visit has. */
  readonly deviceCount: number;
  /** Whether parts were built into this one. */
  readonly hasUsedParts: boolean;
}

/** Why a device cannot be removed from its repair; undefined if it can. */
export function removalBlock({ status, deviceCount, hasUsedParts }: Removal) {
  if (status !== 'pending') return 'items_locked';
  if (deviceCount < 2) return 'last_item';
  return hasUsedParts ? 'item_has_used_parts' : undefined;
}

/** Whether a device may still be marked as not repairable, or back: once it was inspected, until the customer has answered. */
export function awaitsVerdict(
  { status }: { readonly status: string },
  { decision }: Pick<Row<typeof caseItems>, 'decision'>,
): boolean {
  return status === 'inspected' && (decision === 'pending' || decision === 'not_repairable');
}
