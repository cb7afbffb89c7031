/*
 * Sends carts through `recordSale` inside a real writer transaction, then compares the returned
 * totals and the stored rows with amounts worked out by hand. Accepted carts are sent twice,
 * refused ones must leave the tables empty, and a changed cart must not pass for the recorded one.
 * Every test starts from the customers and parts written before it, and `sell` fills in what a
 * case leaves out.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { someSale } from '../testing/some-sale.ts';
import type { NewSale } from './new-sale.ts';
import { recordSale } from './record-sale.ts';
import { SaleRecordedOtherwise } from './recorded-before.ts';
import { NotEnoughStock, SaleNeedsCustomer } from './sale-refused.ts';

let db: Database;
let writer: SyncWriter;

// The clock stands at 7, which is why `soldAt` and `receivedAt` are 7 below. Amel already owes
// 3000, so a case shows new debt as the difference from 3000.
beforeEach(async () => {
  ({ db, writer } = testWriter({ now: 7, branchId: 'centre' }));
  await db.batch([
    someRow(customers, { id: 'amel', name: 'Amel', balanceCache: 3000, primaryPhone: '+213555000001' }),
    // A stranger has answered on her main number.
    someRow(customerPhones, { id: 'p', customerId: 'amel', phone: '+213555000001', flaggedWrongNumberAt: 1 }),
    someRow(customerPhones, { id: 'q', customerId: 'amel', phone: '+213555000002' }),
    someRow(customers, { id: 'forgotten', name: '—', anonymizedAt: 1 }),
    someRow(parts, { id: 'cable', name: 'Câble', qtyCache: 3, sellPrice: 500, buyPrice: 200 }),
    someRow(parts, { id: 'gravure', name: 'Gravure', trackStock: false, sellPrice: 900 }),
  ]);
});

const line = { qty: 1, priceTier: 'retail', priceOverridden: false } as const;
const cable = { ...line, partId: 'cable', name: 'Câble', unitPrice: 500 };
const engraving = { ...line, partId: 'gravure', name: 'Gravure', unitPrice: 900 };
/**
 * Without a part there is no stock to move and the cost counts as 0, so the whole 995 is margin.
 * It also keeps the subtotal from being a multiple of 100, so the discount is not rounded down to
 * whole dinars.
 */
const anything = { ...line, partId: null, name: 'Adaptateur', unitPrice: 995 };
const cash = (amount: number) => ({ method: 'cash', amount }) as const;
const card = (amount: number) => ({ method: 'card_tpe', amount }) as const;

const sell = (sale: Partial<NewSale>) =>
  writer.transaction(recordSale, someSale({ lines: [cable], ...sale }));

// With the discount: 2 × 500 + 900 + 995 = 2895, less 290 is 2605, and the two cables cost 400,
// which leaves a margin of 2205. On credit: 1500 - 100 = 1400, of which 1000 is paid, so the debt
// grows by 400 to 3400. At two prices: 1500 + 800 = 2300, and five cables from a stock of three
// leave -2.
it.each<[string, Partial<NewSale>, Record<string, unknown>]>([
  ['one article in cash', { tenders: [cash(500)] }, { total: 500, margin: 300, stock: 2, owed: 3000 }],
  [
    'several, less 10 %, in cash and by card',
    {
      customerId: 'amel',
      lines: [{ ...cable, qty: 2 }, engraving, anything],
      discountPercentBp: 1000,
      tenders: [cash(2000), card(605)],
    },
    { total: 2605, margin: 2205, stock: 1, owed: 3000 },
  ],
  [
    'part of it on credit',
    { customerId: 'amel', lines: [{ ...cable, qty: 3 }], discountAmount: 100, tenders: [cash(1000)] },
    { total: 1400, margin: 800, stock: 0, owed: 3400 },
  ],
  ['all of it on credit', { customerId: 'amel' }, { total: 500, margin: 300, stock: 2, owed: 3500 }],
  [
    'more than there are, at two prices',
    {
      lines: [
        { ...cable, qty: 3 },
        { ...cable, unitPrice: 400, qty: 2 },
      ],
      tenders: [cash(2300)],
    },
    { total: 2300, margin: 1300, stock: -2, owed: 3000, soldShort: ['Câble'] },
  ],
])('sells %s', async (_, sale, { stock, owed, margin, ...expected }) => {
  const recorded = await sell(sale);
  // The main number is flagged as wrong, so the sale must keep the second one. Without a customer
  // it keeps none.
  const customerPhone = sale.customerId ? '+213555000002' : null;
  expect(recorded).toMatchObject({ number: 'VTE-00-000001', soldShort: [], ...expected });
  // Pressing the button twice makes one sale.
  expect(await sell(sale)).toMatchObject({ number: recorded.number });
  // The array must match in length too, so a second row from the repeated attempt would fail here.
  expect(await db.all(sql`SELECT * FROM ${sales}`, sales)).toMatchObject([
    { total: expected.total, margin, soldAt: 7, branchId: 'centre', status: 'completed', customerPhone },
  ]);
  expect(await db.first(sql`SELECT * FROM ${parts} WHERE id = 'cable'`, parts)).toMatchObject({
    qtyCache: stock,
  });
  expect(await db.first(sql`SELECT * FROM ${customers}`, customers)).toMatchObject({ balanceCache: owed });
  // Payment numbers are drawn one after another in the order of the tenders, so sorting by number
  // gives that order back.
  expect(await db.all(sql`SELECT * FROM ${payments} ORDER BY number`, payments)).toMatchObject(
    (sale.tenders ?? []).map((tender) => ({ ...tender, type: 'final', saleId: 's', receivedAt: 7 })),
  );
});

// Each cart breaks one rule: 499 of 500 leaves a debt of 1 with nobody to owe it, and 501 is 1 too
// much. The four cables are paid in full with 2000, so that the stock is what refuses them.
it.each<[string, Partial<NewSale>, new (...args: never) => Error]>([
  ['debts of nobody', { tenders: [cash(499)] }, SaleNeedsCustomer],
  ['debts of who was anonymised meanwhile', { customerId: 'forgotten', tenders: [] }, RowMissing],
  ['what is not there', { lines: [{ ...cable, qty: 4 }], tenders: [cash(2000)] }, NotEnoughStock],
  ['more money than asked for', { tenders: [cash(501)] }, Error],
])('writes nothing of %s', async (_, sale, refusal) => {
  await db.run(
    someRow(tenantSettings, { id: 'stock', section: 'stock', values: '{"stock.allow_negative":false}' }),
  );
  await expect(sell(sale)).rejects.toThrow(refusal);
  // The stock is checked after the sale row has been created, so for `NotEnoughStock` the empty
  // tables prove that the transaction was rolled back.
  for (const table of [sales, saleLines, payments, stockMovements]) {
    expect(await db.all(sql`SELECT * FROM ${table}`, {})).toEqual([]);
  }
});

it('never takes a changed cart for the sale whose answer was lost', async () => {
  const sale = { customerId: 'amel', tenders: [cash(300)] };
  await sell(sale);
  // The first two changes alter the total, to 1000 and to 400. The last keeps every amount and
  // changes the method alone, so comparing totals would not be enough.
  const changes: Partial<NewSale>[] = [
    { lines: [cable, cable] },
    { discountAmount: 100 },
    { tenders: [card(300)] },
  ];
  for (const change of changes)
    await expect(sell({ ...sale, ...change })).rejects.toThrow(SaleRecordedOtherwise);
});
