import type { CasePartLine } from './case-part-lines.ts';

/** A device that leaves the shop, repaired or as it came. */
export interface LeavingDevice {
  readonly id: string;
  readonly isRepaired: boolean;
}

/**
 * Whether the books say something else of a part than the way its device leaves: a repaired one has what was only planned for it,
 * and one that goes back unrepaired may have lost again what was used in it.
 */
export function leavesOtherwise(
  { caseItemId, state }: Pick<CasePartLine, 'caseItemId' | 'state'>,
  devices: readonly LeavingDevice[],
): boolean {
  const device = devices.find(({ id }) => id === caseItemId);
  if (!device) return false;
  return device.isRepaired ? state === 'planned' || state === 'reserved' : state === 'used';
}
