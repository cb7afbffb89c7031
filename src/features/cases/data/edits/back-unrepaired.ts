import { type ItemDecision, isClosedStatus, isGivenUp } from '#core/codes/cases.ts';

/**
 * Whether a device went back to its customer unrepaired. Parts that were tried in it stayed in the shop, so they can
 * still be taken off the repair. Parts that left in a repaired device cannot.
 */
export function isBackUnrepaired(status: string, decision: ItemDecision): boolean {
  return status === 'returned_unrepaired' || (isClosedStatus(status) && isGivenUp(decision));
}
