import { sumIfKnown, sumOf } from '#core/data/group-by.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import type { ClosedCycle } from '../closed-cycles.ts';

/** The amount from which a technician's commission is calculated. */
export type CommissionBasis = 'labor' | 'profit' | 'billed';

export const commissionBasisSetting = setting(
  'users.commission_basis',
  (stored): CommissionBasis => (stored === 'profit' || stored === 'billed' ? stored : 'labor'),
);

/**
 * The part of a delivered repair that counts for the commission. 0 for repairs under warranty, and null for a profit
 * that is unknown.
 */
export function commissionBaseOf(
  { isWarranty, devices }: Pick<ClosedCycle, 'isWarranty' | 'devices'>,
  basis: CommissionBasis,
): number | null {
  if (isWarranty) return 0;
  if (basis === 'billed') return sumOf(devices, ({ billedShare }) => billedShare);
  const repaired = devices.filter(({ decision }) => decision === 'accepted');
  if (basis === 'labor') return sumOf(repaired, ({ laborEarned }) => laborEarned);
  return sumIfKnown(repaired, ({ earned, partsCost }) =>
    partsCost === null ? null : Math.max(0, earned - partsCost),
  );
}
