import type { CaseStatus } from '#core/codes/cases.ts';
import type { MessageEvent } from '#core/codes/contacts.ts';

/** What a customer would like to know once their repair has come this far; nothing where they know it already. */
export const messageForStatus: Readonly<Partial<Record<CaseStatus, MessageEvent>>> = {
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
