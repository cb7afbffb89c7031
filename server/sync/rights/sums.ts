import type { StockMovementType } from '#core/codes/parts.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { percentOf } from '#core/money/percent.ts';
import { unallocatedAmount } from '#features/payments/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Asked, Change } from './asked.ts';

// Sums that the app never comes to, whatever others did meanwhile. What another device has changed is for the rules to
// settle: two members may both have collected a balance.

/** Money comes in. It goes out again with a sale that is voided, and no more than came in. */
export const soundPayment: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  async unless({ shop, values }) {
    const { amount, stampDutyAmount, type, saleId, reversedPaymentId, method, customerId } = values;
    if (type !== 'reversal') {
      const isSomebodys = method !== 'customer_credit' || customerId !== undefined;
      return isSomebodys && Number(amount) > 0 && Number(stampDutyAmount ?? 0) >= 0;
    }
    const reversed = await shop.read(payments, String(reversedPaymentId));
    const isOfSale = saleId !== undefined && reversed?.saleId === saleId;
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

export const soundExpense: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  unless: ({ values: { amount } }) => amount === undefined || Number(amount) > 0,
};

export const soundSale: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  unless({ values: { subtotal = 0, discountAmount = 0, total = 0 } }) {
    const discount = Number(discountAmount);
    return discount >= 0 && Number(total) >= 0 && Number(total) === Number(subtotal) - discount;
  },
};

/** A part of a repair, or of a sale. There is one of each used device. */
export const soundLine: Asked = {
  who: 'nobody',
  code: 'amount_invalid',
  unless({ values: { qty = 1, unitPrice = 0, sellPrice = unitPrice, lineTotal = 0, usedDeviceId } }) {
    if (usedDeviceId !== undefined && Number(qty) !== 1) return false;
    return Number(qty) > 0 && Number(sellPrice) >= 0 && Number(lineTotal) === Number(qty) * Number(sellPrice);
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
  async unless({ shop, values }) {
    const { type, qty, casePartId } = values;
    const way = ways[type as StockMovementType];
    if (way !== undefined && Number(qty) * way <= 0) return false;
    if (type === 'case_use' || type === 'case_return') return casePartId !== undefined;
    return (type !== 'sale' && type !== 'sale_return') || (await isOfSale(shop, values));
  },
};

/** No sale takes more pieces than it sold, or brings back more than it took. */
async function isOfSale(
  { tx }: ShopWriter,
  { batchId, partId = null, qty }: Change['values'],
): Promise<boolean> {
  if (batchId === undefined) return false;
  const quantities = { sold: integer(), left: integer() };
  const { sold, left } = (await tx.first(
    sql`SELECT (SELECT coalesce(sum(qty), 0) FROM ${saleLines} WHERE sale_id = ${batchId} AND part_id = ${partId}) AS sold,
          (SELECT -coalesce(sum(qty), 0) FROM ${stockMovements} WHERE batch_id = ${batchId} AND part_id = ${partId}) AS left`,
    quantities,
  ))!;
  const taken = left - Number(qty);
  return taken >= 0 && taken <= sold;
}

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
