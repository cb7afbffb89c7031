/*
 * Carries out what follows from a payment that a device has created or deleted. On creation it
 * books the payment, finds its cash session, checks the credit that it spends and marks the
 * payment that it reverses. On deletion it first runs through every reason against it, and only
 * then writes the reason and removes the allocations. A `Refusal` or `Conflict` thrown on the way
 * ends the step.
 */
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { dayOf } from '#core/time/day.ts';
import { sessionOfPayment } from '#features/cash-register/data/index.ts';
import {
  isOfWalkIn,
  isUntouched,
  readCustomerCredits,
  readHeldPayment,
} from '#features/payments/data/index.ts';
import { book } from '../../exports/bookings.ts';
import { Refusal } from '../../http/refusal.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { readZone } from '../shop-zone.ts';
import { noteShare } from './known-shares.ts';
import { putInDrawer } from './put-in-drawer.ts';
import { wasCounted } from './was-counted.ts';

/**
 * What happens when a payment is created or deleted. A reversal marks the payment that it reverses, and a deleted
 * payment is taken off its repairs.
 */
export const paymentStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, device_id: deviceId, meta } = operation;
  const payment = (await shop.read(payments, id))!;
  if (op === 'create') await book(shop, id);
  // Needs no check of the method here, because `putInDrawer` selects only cash. It may change the
  // session of the row, which `payment`, read earlier, does not show.
  if (op === 'create') await putInDrawer(shop, sql`m.id = ${id}`);
  if (op === 'create' && payment.method === 'customer_credit' && payment.customerId && payment.amount > 0) {
    const { customerId } = payment;
    // The payment is already stored, so the credit is compared with zero and not with the amount.
    // If 900 was held, spending 900 leaves 0 and passes, while 1000 leaves -100 and is refused.
    const left = (await readCustomerCredits(shop.tx, shop.tenantId, [customerId])).get(customerId)!;
    if (left < 0) throw new Refusal(422, 'insufficient_credit');
  }
  if (op === 'create' && payment.reversedPaymentId) {
    const reversed = (await shop.read(payments, payment.reversedPaymentId))!;
    // Another member has already returned this payment, so the voided sale must not return it again.
    const isGone = reversed.isReversed || reversed.deletedAt !== null;
    await (isGone ? shop.delete(payments, id) : shop.update(payments, reversed.id, { isReversed: true }));
  }
  // A payment that was already deleted before this operation is left as it is, so a repeated
  // deletion changes nothing.
  if (op === 'delete' && before?.deletedAt === null) {
    if (payment.isReversed) throw new Conflict('already_reversed');
    if (isOfWalkIn(payment)) throw new Refusal(422, 'customer_required');
    const cashSessionId = await sessionOfPayment(shop.tx, payment);
    // If the session closed at 18:00, a payment from 17:00 can still be deleted by a change made
    // at 17:30, even if that arrives later. One made at 18:10 is a conflict.
    if (await wasCounted(shop, { cashSessionId, at: payment.receivedAt }, operation))
      throw new Conflict('cash_session_closed');
    // Calendar days in the shop's time zone count, not hours: a payment from 23:50 cannot be
    // deleted at 00:05.
    const zone = await readZone(shop);
    const isOfItsDay = dayOf(payment.receivedAt, zone) === dayOf(madeAtOf(operation, shop), zone);
    if (!isOfItsDay) throw new Conflict('delete_window_passed');
    // Another device has refunded the payment, or spent the credit that it left.
    const held = await readHeldPayment(shop.tx, shop.tenantId, payment);
    if (!isUntouched(payment, held)) throw new Conflict('delete_not_allowed');
    const deletedReason = typeof meta?.reason === 'string' ? meta.reason : null;
    await shop.update(payments, id, { deletedReason, updatedBy: operation.user_id });
    for (const allocation of await shop.find(paymentAllocations, sql`payment_id = ${id}`)) {
      await shop.delete(paymentAllocations, allocation.id);
      // Has to follow the deletion, because `noteShare` reads the version from the row. The device
      // is passed so that the removal is put down to it and not to the one that made the
      // allocation.
      await noteShare(shop, allocation.id, deviceId);
    }
  }
};
