import type { JsonObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { bookPayment, type NewPayment } from '../rules/money/book-payment.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { idIn, reasonIn } from './request-fields.ts';
import { drawerOf } from './workplace.ts';

/** Takes a payment back by one of the opposite amount, on everything that it was for. Both stay in the books. */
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
  if (payment.isReversed) throw new Refusal(409, 'already_reversed');
  const { customerId, caseId, saleId, branchId, currency, method } = payment;
  const reversal: NewPayment = {
    type: 'reversal',
    customerId,
    caseId,
    saleId,
    branchId,
    currency,
    method,
    id: idIn(body),
    reversedPaymentId: paymentId,
    amount: -payment.amount,
    stampDutyAmount: -payment.stampDutyAmount,
    cashSessionId: await drawerOf(shop, member, method, branchId),
    reason: reasonIn(body),
  };
  const shares = await shop.find(paymentAllocations, sql`payment_id = ${paymentId}`);
  await shop.update(payments, paymentId, { isReversed: true });
  return [
    await bookPayment(
      shop,
      member,
      reversal,
      shares.map(({ caseId, amount }) => ({ caseId, amount: -amount, kind: 'reversal' })),
    ),
  ];
}
