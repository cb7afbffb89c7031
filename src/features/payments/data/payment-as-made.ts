import type { Reader } from '#core/db/database.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { readKnownCredit } from './customer-credit.ts';
import { listSettledSales } from './list-settled-sales.ts';
import { listAllocations, readPaymentDetail } from './payment-detail.ts';

/**
 * A payment on account as its receipt shows it: where the money went at that time, and the credit that it left. What was
 * cancelled or reversed since is on papers of its own.
 */
export async function readPaymentAsMade(read: Reader, shop: OfShop, id: string) {
  const payment = await readPaymentDetail(read, shop, id);
  if (!payment) return undefined;
  const { customerId, receivedAt } = payment;
  const [allocations, settledSales, credit] = await Promise.all([
    listAllocations(read, id, receivedAt),
    listSettledSales(read, shop, payment, receivedAt),
    customerId ? readKnownCredit(read, shop, customerId, receivedAt) : 0,
  ]);
  return { ...payment, allocations, settledSales, credit };
}
