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
import { Refusal } from '../../http/refusal.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { madeAtOf } from '../../sync/server-time.ts';
import { readZone } from '../shop-zone.ts';
import { noteShare } from './known-shares.ts';
import { putInDrawer } from './put-in-drawer.ts';
import { wasCounted } from './was-counted.ts';

/** A reversal marks what it reverses; a payment that was entered in error takes its share of repairs along. */
export const paymentStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, device_id: deviceId, meta } = operation;
  const payment = (await shop.read(payments, id))!;
  if (op === 'create') await putInDrawer(shop, sql`m.id = ${id}`);
  if (op === 'create' && payment.method === 'customer_credit' && payment.customerId && payment.amount > 0) {
    const { customerId } = payment;
    const left = (await readCustomerCredits(shop.tx, shop.tenantId, [customerId])).get(customerId)!;
    if (left < 0) throw new Refusal(422, 'insufficient_credit');
  }
  if (op === 'create' && payment.reversedPaymentId) {
    const reversed = (await shop.read(payments, payment.reversedPaymentId))!;
    // Somebody else took it back before the sale was voided: its money goes out once.
    const isGone = reversed.isReversed || reversed.deletedAt !== null;
    await (isGone ? shop.delete(payments, id) : shop.update(payments, reversed.id, { isReversed: true }));
  }
  if (op === 'delete' && before?.deletedAt === null) {
    if (payment.isReversed) throw new Conflict('already_reversed');
    if (isOfWalkIn(payment)) throw new Refusal(422, 'customer_required');
    const sessionId = await sessionOfPayment(shop.tx, payment);
    if (await wasCounted(shop, sessionId, operation)) throw new Conflict('cash_session_closed');
    const zone = await readZone(shop);
    const isOfItsDay = dayOf(payment.receivedAt, zone) === dayOf(madeAtOf(operation, shop), zone);
    if (!isOfItsDay) throw new Conflict('delete_window_passed');
    // Another device has given its money back meanwhile, or spent what it left.
    const held = await readHeldPayment(shop.tx, shop.tenantId, payment);
    if (!isUntouched(payment, held)) throw new Conflict('delete_not_allowed');
    if (typeof meta?.reason === 'string') await shop.update(payments, id, { deletedReason: meta.reason });
    for (const allocation of await shop.find(paymentAllocations, sql`payment_id = ${id}`)) {
      await shop.delete(paymentAllocations, allocation.id);
      await noteShare(shop, allocation.id, deviceId);
    }
  }
};
