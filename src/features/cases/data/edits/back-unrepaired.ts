import { type ItemDecision, isClosedStatus, isGivenUp } from '#core/codes/cases.ts';

/**
 * Whether a device went back to its customer as it came. What was tried in it stayed in the shop, and can still be taken off
 * its repair; whatever left with a device that was mended cannot.
 */
export function isBackUnrepaired(status: string, decision: ItemDecision): boolean {
  return status === 'returned_unrepaired' || (isClosedStatus(status) && isGivenUp(decision));
}
