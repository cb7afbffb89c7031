/*
 * Takes a payment back by booking new ones against it. After the checks, readHeldPayment tells
 * what is still held, which shares it paid, and what is owed again because credit from it was
 * spent. The original is marked, the opposite payment is booked, and then the spent credit is
 * returned, once for all repairs together and once for each sale.
 */
import { sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import {
  type CaseShare,
  isOfWalkIn,
  readHeldPayment,
  reversalSeen,
  takenBack,
} from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { bookPayment, type NewPayment, type Share } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { idIn, reasonIn } from './request-fields.ts';
import { whereBookedBy } from './workplace.ts';

/**
 * Reverses a payment by one of the opposite amount, limited to what the shop still holds of it. Both stay in the books.
 * If the payment had left credit, whatever was paid with that credit is owed again.
 */
export async function reverse(
  paymentId: string,
  shop: ShopWriter,
  member: Member,
  body: JsonObject,
): Promise<string[]> {
  const [payment] = await shop.find(payments, sql`id = ${paymentId}`);
  if (!payment) throw new Refusal(404, 'not_found');
  const isMoney = payment.type !== 'reversal' && payment.type !== 'write_off';
  if (!isMoney) throw new Refusal(422, 'cannot_reverse_reversal');
  // The mark set further down makes a second reversal under another id end here.
  if (payment.isReversed) throw new Refusal(409, 'already_reversed');
  if (isOfWalkIn(payment)) throw new Refusal(422, 'customer_required');
  const held = await readHeldPayment(shop.tx, shop.tenantId, payment);
  // Nothing is left to take back, for example after the whole amount was refunded.
  if (held.amount === 0) throw new Refusal(422, 'refund_exceeds_refundable');
  requireSeen(body, reversalSeen(payment, held));
  const { customerId, caseId, saleId, branchId, currency, method } = payment;
  const reason = reasonIn(body);
  const reversal = { type: 'reversal', customerId, currency, reason } as const;
  await shop.update(payments, paymentId, { isReversed: true });
  const reversed: NewPayment = {
    ...reversal,
    caseId,
    saleId,
    method,
    id: idIn(body),
    reversedPaymentId: paymentId,
    ...takenBack(payment, held),
    ...(await whereBookedBy(member, shop, body, { method, reverses: payment })),
  };
  const booked = [await bookPayment(shop, member, reversed, held.shares.map(asReversed))];
  // The returned credit belongs to the branch of the original payment, while the reversal itself
  // is booked where whereBookedBy places it. It carries no id from the request, since that id
  // names the reversal.
  const creditBack = { ...reversal, branchId, method: 'customer_credit' } as const;
  const repairs = held.owedAgain.filter((share) => 'caseId' in share);
  if (repairs.length > 0) {
    // Repairs of 1000 and 500 give one payment of -1500 with shares of -1000 and -500.
    const amount = -sumOf(repairs, (share) => share.amount);
    booked.push(await bookPayment(shop, member, { ...creditBack, amount }, repairs.map(asReversed)));
  }
  // A sale is named on the payment itself and not in a share, so each one needs its own payment.
  for (const sold of held.owedAgain.filter((share) => 'saleId' in share)) {
    const { saleId, amount } = sold;
    booked.push(await bookPayment(shop, member, { ...creditBack, saleId, amount: -amount }));
  }
  return booked;
}

const asReversed = ({ caseId, amount }: CaseShare): Share => ({ caseId, amount: -amount, kind: 'reversal' });
