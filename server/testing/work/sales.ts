import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { moveStock } from '#features/parts/data/stock/move-stock.ts';
import { asAction, currency, type OpenShop, offeredTo, one, rows } from './work.ts';

async function sell(shop: OpenShop): Promise<void> {
  const { tx, random, now, news } = shop;
  const part = await one(shop, parts);
  const customer = random.chance(0.5) && (await one(shop, customers));
  if (!part) return;
  const customerId = customer ? customer.id : null;
  const amounts = { subtotal: news, total: news, currency };
  const saleId = await tx.create(sales, { number: `VTE-${news}`, ...amounts, soldAt: now, customerId });
  const line = { name: part.name, qty: 1, unitPrice: news, unitCost: 500, lineTotal: news };
  await tx.create(saleLines, { ...line, saleId, partId: part.id });
  await moveStock(tx, part, { type: 'sale', qty: -1, unitCost: 500, occurredAt: now, batchId: saleId });
  const money = { number: `PAY-${news}`, amount: news, currency, type: 'final', method: 'cash' } as const;
  await tx.create(payments, { ...money, receivedAt: now, saleId, customerId });
  if (customer)
    await tx.update(customers, customer.id, { totalBilledCache: customer.totalBilledCache + news });
}

async function voidSale(shop: OpenShop): Promise<void> {
  const { tx, now, news } = shop;
  const sale = await one(shop, sales, ({ status }) => status === 'completed');
  if (!sale) return;
  await tx.update(sales, sale.id, { status: 'voided', voidedAt: now }, { meta: { action: 'void' } });
  const [line] = await rows(shop, saleLines, ({ saleId }) => saleId === sale.id);
  const part = line && (await tx.first(sql`SELECT * FROM ${parts} WHERE id = ${line.partId}`, parts));
  if (part)
    await moveStock(tx, part, {
      type: 'sale_return',
      qty: 1,
      unitCost: 500,
      occurredAt: now,
      batchId: sale.id,
    });
  const isOpen = ({ saleId, type, isReversed }: Row<typeof payments>) =>
    saleId === sale.id && type !== 'reversal' && !isReversed;
  for (const { id, customerId, amount, method } of await rows(shop, payments, isOpen)) {
    const money = { number: `PAY-${news}`, amount: -amount, currency, type: 'reversal', method } as const;
    const reversal = { reversedPaymentId: id, saleId: sale.id, receivedAt: now, customerId };
    await tx.create(payments, { ...money, ...reversal });
    await tx.run(sql`UPDATE ${payments} SET is_reversed = 1 WHERE id = ${id}`);
  }
}

export const salesWork = [
  ...offeredTo(['sales.create'], asAction(sell)),
  ...offeredTo(['sales.void'], asAction(voidSale)),
];
