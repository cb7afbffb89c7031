import type { CaseStatus } from '#core/codes/cases.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { type CaseDetail, devicesOfCurrentCycle, isUnrepairable } from './detail/case-detail.ts';

/** Which message a customer should get when their repair reaches a status. For the other statuses there is none. */
const messageForStatus: Readonly<Partial<Record<CaseStatus, MessageEvent>>> = {
  inspected: 'quote_ready',
  waiting_parts: 'waiting_parts',
  ready_for_pickup: 'ready_for_pickup',
  returned_unrepaired: 'not_repairable',
};

/** The message that is suggested when a member writes to a customer about a repair. */
export function messageAbout(repair: Standing): MessageEvent {
  const { status } = repair.summary;
  if (status === 'pending') return 'case_received';
  if (isHopeless(repair)) return 'not_repairable';
  return (status !== 'returned_unrepaired' && messageForStatus[status]) || 'custom';
}

type Standing = Pick<CaseDetail, 'summary' | 'devices'>;

/** The message that a customer should get after a change to their repair; undefined if there is no news for them. */
export function newsSince(before: Standing, after: Standing): MessageEvent | undefined {
  const { status } = after.summary;
  const lost = countLost(after);
  // A customer who refused the price must not read that their device cannot be mended.
  if (status === 'returned_unrepaired' && lost === 0) return undefined;
  if (status !== before.summary.status && !isHopeless(after)) return messageForStatus[status];
  if (lost > countLost(before)) return 'not_repairable';
  return status === 'inspected' && isOfferedAnew(before, after) ? 'quote_ready' : undefined;
}

/** Whether a device has another price than the customer may have been told. */
function isOfferedAnew(before: Standing, after: Standing): boolean {
  return devicesOfCurrentCycle(after).some(({ id, decision, proposedPrice }) => {
    const known = before.devices.find((device) => device.id === id);
    return decision === 'pending' && Boolean(proposedPrice) && proposedPrice !== known?.proposedPrice;
  });
}

/** Whether there is no price to announce, as no device can be mended. */
function isHopeless(repair: Standing): boolean {
  return repair.summary.status === 'inspected' && isUnrepairable(repair);
}

function countLost(repair: Standing): number {
  return devicesOfCurrentCycle(repair).filter(({ decision }) => decision === 'not_repairable').length;
}
