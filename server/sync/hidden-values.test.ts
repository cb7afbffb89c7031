/*
 * Checks that restricted values reach only members who hold a matching right, and that figures
 * built on them are either right or null. The first test fills a shop, signs in a restricted
 * member and then the owner on the same device, and compares what the device holds with the
 * server's own rows. It recomputes the owner's figures after each table arrives, as if a sync had
 * stopped there. The second test sells parts while the line is cut and follows the stored margins
 * from null to known.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { NewRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { update, upsertAll } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { periodOf } from '#core/time/period.ts';
import { loadPurchaseSlip } from '#documents/used-devices/load-purchase-slip.ts';
import { readStockSummary } from '#features/parts/data/stock/stock-summary.ts';
import { readQuotes } from '#features/quotes/data/read/quote-summary.ts';
import { readRevenue } from '#features/reports/data/dashboard/revenue.ts';
import { readMargin } from '#features/reports/data/margin/read-margin.ts';
import { readStock } from '#features/reports/data/stock/read-stock.ts';
import { someReportViewer } from '#features/reports/testing/some-report-viewer.ts';
import { readSaleTotals } from '#features/sales/data/history/sales-of-days.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { readStockFigures } from '#features/used-devices/data/stock/stock-figures.ts';
import { defaultRoles } from '../accounts/new-shop/default-roles.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { roles } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { testShop } from '../testing/test-shop.ts';

/**
 * The records in trade reuse these two amounts, so a correct margin is 7000 - 4000 = 3000 for the
 * sale, the quote and the repair alike.
 */
const [cost, price] = [4000, 7000];
const money = { currency: 'DZD' } as const;

/** A part that was sold, quoted and built in, and a used device in stock. */
async function trade(shop: ShopWriter): Promise<void> {
  // One moment serves the sale, the repair and the purchase, so they fall together into the period
  // that figuresOn reads as today.
  const at = shop.now;
  const line = { name: 'Écran', qty: 1, unitPrice: price, unitCost: cost, lineTotal: price };
  const partId = await shop.create(parts, {
    name: 'Écran',
    sellPrice: price,
    buyPrice: cost,
    marginBp: 7500,
  });
  // This is the only stock movement. The sale and the repair below are written as bare rows
  // without one, so the stock keeps 2 units worth 2 * 4000 = 8000.
  const moved = { partId, type: 'initial', qty: 2, unitCost: cost, occurredAt: at } as const;
  await shop.create(stockMovements, moved);
  const saleId = await shop.create(sales, { ...money, number: 'VTE-1', total: price, soldAt: at });
  await shop.create(saleLines, { ...line, saleId, partId });
  const quoteId = await shop.create(quotes, {
    ...money,
    number: 'DEV-1',
    issuedAt: at,
    validUntil: '2026-04-01',
  });
  await shop.create(quoteLines, { ...line, quoteId, partId, lineIndex: 1 });
  const seller = { sellerName: 'Omar', sellerPhone: '+213661234567', sellerIdNumber: '109876543' };
  const bought = { ...money, ...seller, sellerIdType: 'national_id', purchasePrice: cost } as const;
  await shop.create(usedDevices, { ...bought, id: usedDevice, reference: 'OCC-1', purchasedAt: at });

  const customerId = await shop.create(customers, { name: 'Amel' });
  const repair = {
    ...money,
    reference: 'MNT-1',
    trackingToken: 't',
    customerId,
    status: 'delivered',
  } as const;
  const caseId = await shop.create(cases, { ...repair, receivedAt: at, statusChangedAt: at, closedAt: at });
  const over = { caseId, number: 1, openedAt: at, closedAt: at, outcome: 'delivered' } as const;
  const caseCycleId = await shop.create(caseCycles, over);
  const phone = { caseId, caseCycleId, itemIndex: 1, labelCode: 'A', reportedProblem: 'Écran' };
  // Accepted at 7000, with a built-in part that cost 4000, which gives the repair its margin of
  // 3000.
  const caseItemId = await shop.create(caseItems, { ...phone, decision: 'accepted', agreedPrice: price });
  const builtIn = {
    name: 'Écran',
    sellPrice: price,
    lineTotal: price,
    buyPrice: cost,
    state: 'used',
  } as const;
  await shop.create(caseParts, { ...builtIn, caseId, caseItemId, partId });
}

/**
 * Fixed, so that figuresOn can load the purchase slip without being handed an id. It may stand
 * below trade because trade first runs when the module has finished loading.
 */
const usedDevice = '019c0000-0000-7000-8000-000000000001';

/** Each value that only some members are told, by column. A row that is not here has none. */
async function hideable(
  database: Database,
): Promise<Map<string, { value: unknown; shownTo: readonly Permission[] }>> {
  const found = new Map();
  for (const table of syncedTables) {
    const rows = await database.all(sql`SELECT * FROM ${table}`, table);
    for (const row of rows as readonly Readonly<Record<string, unknown>>[]) {
      for (const [field, { shownTo }] of Object.entries(table.columns)) {
        // The key joins table, field and row id, so a value has the same key on the server and on
        // a device and can be looked up from one in the other.
        if (shownTo) found.set(`${table.name}.${field} of ${row.id}`, { value: row[field], shownTo });
      }
    }
  }
  return found;
}

/** What the owner reads on this device. */
async function figuresOn(device: Container, now: number) {
  const db = device.read(appDatabaseProvider);
  // The viewer is built here and not taken from the session, so differences between two calls come
  // from the rows that the device holds.
  const owner = someReportViewer({ ...someViewer({ tenantId: sampleShop.id }), now });
  const today = periodOf('today', now);
  const margins = await readMargin(db, owner, { period: today });
  const [quote] = await readQuotes(db, owner, sql`SELECT id FROM ${quotes}`);
  const stock = await readStock(db, owner, { period: today });
  // The test accepts null for a figure that is not known yet, but not undefined. That is why a
  // missing slip is turned into null.
  return {
    stock: (await readStockSummary(db, owner, 'lastPurchase'))?.costValue,
    stockReport: stock.total.cost,
    usedInStock: (await readStockFigures(db, owner, today.to)).costs?.inStock,
    sales: (await readSaleTotals(db, sql`1`, owner)).margin,
    salesReport: margins.sales?.margin,
    repairs: margins.total.margin,
    revenue: (await readRevenue(db, owner, today))[0]?.margin,
    quote: quote?.margin,
    slip: (await loadPurchaseSlip(device, usedDevice))?.purchasePrice ?? null,
  };
}

// The owner is left out because they are the one who signs in second, after each of the other
// roles.
it.each(Object.entries(defaultRoles).filter(([name]) => name !== 'owner'))(
  'tells %s what they may see, and who comes next the truth or nothing',
  async (_, { permissions }) => {
    const shop = await testShop();
    const { database, now } = shop.context;
    await inShop(shop.context, sampleShop.id, trade);
    // The same account signs in for each role; only the rights stored under its role name change.
    // This has to happen before the sign-in, so that the first sync already follows them.
    await database.run(update(roles, { permissions: JSON.stringify(permissions) }, sql`name = 'cashier'`));
    const counter = shop.newDevice();
    const sync = () => counter.read(syncEngineProvider).requestSync();
    // Read straight from the server's database, where nothing is withheld. Both members' devices
    // are measured against it.
    const truth = await hideable(database);

    await shop.signIn(counter, 'cashier');
    await sync();
    const held: readonly Permission[] = permissions;
    for (const [place, { value }] of await hideable(counter.read(appDatabaseProvider))) {
      const known = truth.get(place)!;
      // One matching right is enough to be told a value. Without any, the device must hold null,
      // even though the row itself has arrived.
      const isShown = known.shownTo.some((right) => held.includes(right));
      // The place is compared along with the value so that a failure names the table, field and
      // row.
      expect([place, value]).toEqual([place, isShown ? known.value : null]);
    }

    // No sync is requested yet, so the figures are first read from what the previous member left
    // on the device.
    await shop.signIn(counter, 'owner');
    const device = counter.read(appDatabaseProvider);
    // What the owner must see in the end: two parts at 4000 make 8000, the used device cost 4000,
    // and each margin is 3000.
    const figures = {
      stock: 2 * cost,
      stockReport: 2 * cost,
      usedInStock: cost,
      sales: price - cost,
      salesReport: price - cost,
      repairs: price - cost,
      revenue: price - cost,
      quote: price - cost,
      slip: cost,
    };
    // The rows of one table after another arrive.
    for (const table of [undefined, ...syncedTables]) {
      // The first round has no table and writes nothing. It checks the figures on the previous
      // member's rows alone.
      const rows = table ? await database.all(sql`SELECT * FROM ${table}`, table) : [];
      // Writes the server's full rows past the sync engine, one table at a time, to produce each
      // half-delivered state on purpose.
      if (table) await device.batch(upsertAll(table, rows as unknown as NewRow<typeof table>[]));
      for (const [name, figure] of Object.entries(await figuresOn(counter, now()))) {
        // A half-filled device may say null or the exact amount. A sales margin of 7000, which
        // counts a hidden cost as zero, would fail here.
        expect([null, figures[name as keyof typeof figures]], `${name} with ${table?.name}`).toContain(
          figure,
        );
      }
    }
    // After a complete sync null is no longer accepted: the figures must be exact, and no
    // restricted value may still differ from the server's.
    await sync();
    expect(await figuresOn(counter, now())).toEqual(figures);
    expect(await hideable(device)).toEqual(truth);
    await counter.dispose();
  },
);

it('knows no margin on work that costs something until its cost is here', async () => {
  const shop = await testShop();
  const [engraving, advice] = [newId(1), newId(2)];
  await inShop(shop.context, sampleShop.id, async (writer) => {
    // Neither part tracks stock, so they can be sold without any movement being booked first.
    const work = { trackStock: false, sellPrice: 3000 };
    await writer.create(parts, { ...work, id: engraving, name: 'Gravure', buyPrice: 1000 });
    // Has no buying price at all, so its true margin is the full 3000, while the engraving leaves
    // 3000 - 1000 = 2000.
    await writer.create(parts, { ...work, id: advice, name: 'Conseil' });
  });
  const counter = shop.newDevice();
  const sync = () => counter.read(syncEngineProvider).requestSync();
  const sell = (partId: string) => {
    const tenders = [{ method: 'card_tpe' as const, amount: 3000 }];
    const sale = { ...someSale({ lines: [{ partId, unitPrice: 3000 }], tenders }), id: newId() };
    return counter.read(syncWriterProvider).transaction(recordSale, sale);
  };
  const margins = async () => {
    // Reads the margin stored with each sale on the device. Sorting by number keeps the sales in
    // the order they were made, which the expected lists rely on.
    const sold = await counter
      .read(appDatabaseProvider)
      .all(sql`SELECT * FROM ${sales} ORDER BY number`, sales);
    return sold.map(({ margin }) => margin);
  };

  await shop.signIn(counter, 'cashier');
  await sync();
  shop.cutLine();
  await sell(engraving);
  shop.cutLine(false);
  // Signing in happens with the line up, but it is cut again before a sync is requested, so the
  // owner sells with the part rows fetched for the cashier.
  await shop.signIn(counter, 'owner');
  shop.cutLine();
  await sell(engraving);
  await sell(advice);
  // The advice costs nothing, yet its margin is null too: the device cannot tell a cost that is
  // withheld from one that does not exist.
  expect(await margins()).toEqual([null, null, null]);

  shop.cutLine(false);
  await sync();
  // The sync brings the costs, and the sales already made get their margins afterwards.
  expect(await margins()).toEqual([2000, 2000, 3000]);
  shop.cutLine();
  await sell(advice);
  // The last sale is made without a connection, but its margin is known at once because the device
  // has by now been told that there is no cost.
  expect(await margins()).toEqual([2000, 2000, 3000, 3000]);
  await counter.dispose();
});
