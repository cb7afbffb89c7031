/*
 * Derives the contacts of one visit from the times of its moves: at most one about the price and
 * one about the pickup. A move that has not happened has no time and leads to no contact.
 */
import type { ContactOutcome } from '#core/codes/contacts.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { type Cycle, type Repair, timeOf, type Workshop } from './workshop.ts';

const MINUTE = 60_000;

/** Calls to tell the customer the price, and that the device is ready. Not everybody answers. */
export function addCalls(
  { book }: Workshop,
  { id: caseId, customerId, branchId }: Repair,
  cycle: Cycle,
): void {
  const { random, now, shop } = book;
  const talk = (at: number, context: 'quote' | 'ready', outcome: ContactOutcome) => {
    // Half an hour after a recent inspection can still lie ahead, and such a call is dropped.
    if (at > now) return;
    const contact = { context, outcome, channel: random.pick(['call', 'call', 'whatsapp', 'sms']) };
    const by = { userId: shop.staff.cashier, occurredAt: at };
    book.add(caseContacts, at, { ...contact, ...by, caseId, customerId, branchId });
  };
  const inspectedAt = timeOf(cycle, 'inspected');
  const decidedAt = timeOf(cycle, 'quote_accepted') ?? timeOf(cycle, 'quote_refused');
  // The call comes a minute before the decision, so that it precedes the status change it leads
  // to.
  if (decidedAt) talk(decidedAt - MINUTE, 'quote', timeOf(cycle, 'quote_accepted') ? 'agreed' : 'refused');
  else if (inspectedAt && random.chance(0.4)) talk(inspectedAt + 30 * MINUTE, 'quote', 'no_answer');
  const readyAt = timeOf(cycle, 'ready_for_pickup');
  if (readyAt) talk(readyAt + 10 * MINUTE, 'ready', random.chance(0.75) ? 'reached' : 'no_answer');
}
