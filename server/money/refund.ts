/*
 * Gives money back as one payment with a negative amount, taken either from what was paid for a
 * repair or from the customer's free credit. The presence of case_id decides which. The limit is
 * read from the shop's current data, then what the member was shown is compared with it, and only
 * then is the payment booked.
 */
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { readCustomerCredit, readRefundable } from '#features/payments/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { whoStayed } from '../customers/who-stayed.ts';
import { Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { bookPayment, type NewPayment } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { amountIn, idIn, methodIn, reasonIn } from './request-fields.ts';
import { shopCurrency, whereBookedBy } from './workplace.ts';

/** Refunds money that was paid for a repair, or a customer's credit. */
export async function refund(shop: ShopWriter, member: Member, body: JsonObject): Promise<string[]> {
  // Later steps use the id that whoStayed returns, not the one in the request.
  const customerId = await whoStayed(shop, required(body, 'customer_id', 'text'));
  const caseId = optional(body, 'case_id', 'text') ?? null;
  const amount = amountIn(body);
  const method = await methodIn(shop, body);
  // A repair of another customer is not found by this condition, so it is answered like one that
  // does not exist.
  const own = sql`id = ${caseId} AND customer_id = ${customerId}`;
  const [repair] = caseId === null ? [] : await shop.find(cases, own);
  if (caseId !== null) {
    if (!repair) throw new Refusal(404, 'not_found');
    const refundable = await readRefundable(shop.tx, caseId);
    // The whole refundable amount may be given back: with 4000 refundable, 4000 passes and 4001 is
    // refused.
    if (amount > refundable) throw new Refusal(422, 'refund_exceeds_paid');
    requireSeen(body, { refundable, balance: repair.balance });
  } else {
    const credit = await readCustomerCredit(shop.tx, shop, customerId);
    if (amount > credit) throw new Refusal(422, 'insufficient_credit');
    requireSeen(body, { credit });
  }
  const payment: NewPayment = {
    type: 'refund',
    amount: -amount,
    customerId,
    caseId,
    method,
    id: idIn(body),
    currency: repair?.currency ?? (await shopCurrency(shop)),
    ...(await whereBookedBy(member, shop, body, { method })),
    reason: reasonIn(body),
    reference: trimToNull(optional(body, 'reference', 'text')),
  };
  // For a repair the share equals the payment, so a refund of 1000 books -1000 on both and leaves
  // the credit alone. Without a repair there is no share, and the -1000 comes out of the credit.
  return [await bookPayment(shop, member, payment, repair ? [{ caseId: repair.id, amount: -amount }] : [])];
}
