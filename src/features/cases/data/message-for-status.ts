import type { CaseStatus } from '#core/codes/cases.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { type CaseDetail, devicesOfCurrentCycle } from './detail/case-detail.ts';

/** What a customer would like to know once their repair has come this far; nothing where they know it already. */
const messageForStatus: Readonly<Partial<Record<CaseStatus, MessageEvent>>> = {
  inspected: 'quote_ready',
  waiting_parts: 'waiting_parts',
  ready_for_pickup: 'ready_for_pickup',
  returned_unrepaired: 'not_repairable',
};

/** What there is to tell them of a repair as it stands. */
export function messageAbout(status: CaseStatus): MessageEvent {
  if (status === 'pending') return 'case_received';
  return (status !== 'returned_unrepaired' && messageForStatus[status]) || 'custom';
}

type Standing = Pick<CaseDetail, 'summary' | 'devices'>;

/** What they would like to know of what was just done to it. */
export function newsSince(before: Standing, after: Standing): MessageEvent | undefined {
  const { status } = after.summary;
  const lost = countLost(after);
  // Nobody waits for a price where no device can be mended.
  const isHopeless = status === 'inspected' && lost === devicesOfCurrentCycle(after).length;
  // Whoever found it too dear must not read that it cannot be mended.
  if (status === 'returned_unrepaired' && lost === 0) return undefined;
  if (status !== before.summary.status && !isHopeless) return messageForStatus[status];
  return lost > countLost(before) ? 'not_repairable' : undefined;
}

function countLost(repair: Standing): number {
  return devicesOfCurrentCycle(repair).filter(({ decision }) => decision === 'not_repairable').length;
}
