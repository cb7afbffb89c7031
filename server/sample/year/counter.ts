/*
 * Sells accessories over the counter: it draws one or two items, books the sale with a line for
 * each, takes them out of stock and hands the total to the till. The sale goes into the book
 * first, because its id links the lines, the stock movements and the payment.
 */
import { sumOf } from '#core/data/group-by.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Workshop } from './workshop.ts';

/** A sale of a few products, mostly to unnamed customers. */
export function addSale({ book, regulars, stock, till }: Workshop, at: number, branchId: string): void {
  const { random } = book;
  const things = Array.from({ length: random.chance(0.3) ? 2 : 1 }, () =>
    random.pickWeighted(stock.accessories),
  );
  const total = sumOf(things, ({ sellPrice }) => sellPrice);
  // Asking for a visitor can add a new customer to the book, dated at this sale.
  const customerId = random.chance(0.1) ? regulars.visitor(at) : null;
  const number = book.numberAt('VTE', at);
  const sold = { soldAt: at, soldBy: book.shop.staff.cashier, currency: 'DZD', subtotal: total, total };
  const saleId = book.add(sales, at, { ...sold, number, customerId, branchId });
  for (const part of things) {
    const { id: partId, name, sku, sellPrice, buyPrice } = part;
    // An accessory drawn twice gives two lines of one piece, so the line total is simply its
    // price.
    const price = { qty: 1, unitPrice: sellPrice, unitCost: buyPrice, lineTotal: sellPrice };
    book.add(saleLines, at, { ...price, saleId, partId, name, sku, branchId });
    stock.take(part, { type: 'sale', at, branchId, documentRef: number, batchId: saleId });
  }
  till.receive({ at, amount: total, type: 'final', branchId, customerId, saleId });
}
