import type { StockMovementType } from '#core/codes/parts.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { percentOf } from '#core/money/percent.ts';
import { unallocatedAmount } from '#features/payments/data/reversal.ts';
import type { Asked } from './asked.ts';

// Sums that the app never comes to, whatever others did meanwhile. What another device has changed is for the rules to
// settle: two members may both have collected a balance.

/** Money comes in. It goes out again with a sale that is voided, once and no more than came in. */
export const soundPayment: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  async unless({ shop, values: { amount, stampDutyAmount, type, saleId, reversedPaymentId } }) {
    if (type !== 'reversal') return Number(amount) > 0 && Number(stampDutyAmount ?? 0) >= 0;
    const reversed = await shop.read(payments, String(reversedPaymentId));
    const isOfSale = saleId !== undefined && reversed?.saleId === saleId && !reversed.isReversed;
    return isOfSale && Number(amount) <= 0 && -Number(amount) <= reversed.amount;
  },
};

/** No payment is allotted twice. */
export const withinPayment: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  async unless({ shop, values: { amount, paymentId } }) {
    const payment = await shop.read(payments, String(paymentId));
    if (!payment) return false;
    const allocations = await shop.find(paymentAllocations, sql`payment_id = ${payment.id}`);
    return Number(amount) > 0 && Number(amount) <= unallocatedAmount({ ...payment, allocations });
  },
};

/** Whether pieces come into the stock or leave it. */
const ways: Partial<Record<StockMovementType, 1 | -1>> = {
  purchase: 1,
  case_use: -1,
  case_return: 1,
  sale: -1,
  sale_return: 1,
};

/** What a repair takes or returns names its line there: see `takenByRepairs`. */
export const soundMovement: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  unless({ values: { type, qty, casePartId } }) {
    const isOfRepair = type === 'case_use' || type === 'case_return';
    const way = ways[type as StockMovementType];
    return (!isOfRepair || casePartId !== undefined) && (way === undefined || Number(qty) * way > 0);
  },
};

/** No discount is higher than the role of whoever gives it allows. */
export const withinHighestDiscount: Asked = {
  who: 'nobody',
  code: 'discount_limit_exceeded',
  unless({ values, writers: { highestDiscount } }) {
    if (highestDiscount === undefined) return true;
    const most = Math.round(highestDiscount * 100);
    if (Number(values.discountPercentBp ?? 0) > most) return false;
    // What a quote comes to is worked out once its lines are there.
    const { subtotal, discountAmount } = values;
    return subtotal === undefined || Number(discountAmount ?? 0) <= percentOf(Number(subtotal), most);
  },
};
