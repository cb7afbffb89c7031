/*
 * Checks, from a device through sync to the server, that a cashier can't sell or quote further
 * below the list price than their role's discount allows. `openCounter` prepares an article, a
 * used phone and a discounted quote, and signs the cashier in. Its `attempt` runs work in a
 * transaction on the device, syncs, and hands back the code of a refusal, or undefined if the
 * server took it. What colleagues do goes through `inShop` instead, on the server's side. Amounts
 * are whole hundredths of a DA, so 350,000 is 3,500 DA.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { update } from '#core/db/write.ts';
import { troubledStates } from '#core/sync/outbox.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { NewSale } from '#features/sales/data/index.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop } from '../../sample/sample-shops.ts';
import { roles } from '../../store/server-tables.ts';
import { minute, testShop } from '../../testing/test-shop.ts';

const [cable, phone, offer, line] = [newId(1), newId(2), newId(3), newId(4)];

/** A cashier whose app lets them do everything. Their role gives 5 %. An article costs 3,500 DA, a used phone 27,000 DA. */
async function openCounter(rights: readonly Permission[] = []) {
  const shop = await testShop();
  const { database } = shop.context;
  const cashier = (await database.all(sql`SELECT * FROM ${roles} WHERE name = 'cashier'`, roles))[0]!;
  // With the right to manage quotes, a refused change of a quote is down to its discount and not
  // to a missing permission.
  const permissions = JSON.stringify([...JSON.parse(cashier.permissions), 'quotes.manage', ...rights]);
  await database.run(update(roles, { permissions }, sql`name = 'cashier'`));
  await inShop(shop.context, sampleShop.id, async (writer) => {
    await writer.create(parts, { id: cable, name: 'Écran', sellPrice: 350_000 });
    const bought = { reference: 'OCC-1', currency: 'DZD', purchasePrice: 1, purchasedAt: 1 };
    await writer.create(usedDevices, { ...bought, id: phone, askingPrice: 2_700_000 });
    const terms = { number: 'DEV-1', issuedAt: 1, validUntil: '2026-12-31', currency: 'DZD' };
    await writer.create(quotes, { ...terms, id: offer });
    // A colleague has taken 10 % off.
    const article = { quoteId: offer, lineIndex: 1, partId: cable, name: 'Écran', unitPrice: 350_000 };
    // Ten pieces come to 3,500,000, so 350,000 is 10 % off, twice what the cashier's own role
    // gives.
    await writer.create(quoteLines, { ...article, id: line, qty: 10, discountAmount: 350_000 });
  });
  const counter = shop.changedDevice();
  await shop.signIn(counter, 'cashier');
  const sync = () => counter.read(syncEngineProvider).requestSync();
  // The device learns the prices and the quote here. Whatever a test changes on the server
  // afterwards stays unknown to it until the next sync.
  await sync();
  return {
    shop,
    /** Does something on the device. Returns the error code if the server refuses it. */
    async attempt(work: (tx: SyncTransaction) => Promise<unknown>): Promise<string | null | undefined> {
      shop.pass(minute);
      await counter.read(syncWriterProvider).transaction(work);
      await sync();
      const database = counter.read(appDatabaseProvider);
      const troubled = sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`;
      const codes = (await database.all(troubled, outboxOps)).map(({ errorCode }) => errorCode);
      // Empties the outbox, or the refusal of one attempt would be reported again by the next.
      await database.run(sql`DELETE FROM ${outboxOps}`);
      // Operations are read in the order of `seq`, and the first code that tells the actual reason
      // counts. `sync_group_failed` is passed over, because it only says that the group failed.
      // Without troubled operations, the result is undefined.
      return codes.find((code) => code !== 'sync_group_failed');
    },
    close: () => counter.dispose(),
  };
}

const article = { partId: cable, unitPrice: 350_000 };
const refused = 'discount_limit_exceeded';

function sell({ lines, ...sale }: Parameters<typeof someSale>[0] & object) {
  const given: NewSale = { ...someSale({ lines, ...sale }), id: newId() };
  // The sum starts at minus the discount of the whole sale: one line of 332,500 with 16,600 off
  // comes to 315,900. Paying exactly that by card keeps the right to sell on credit out of these
  // tests. A total of zero gets no tender.
  const total = given.lines.reduce((sum, { unitPrice, qty }) => sum + unitPrice * qty, -given.discountAmount);
  const paid = { ...given, tenders: total > 0 ? [{ method: 'card_tpe' as const, amount: total }] : [] };
  return (tx: SyncTransaction) => recordSale(tx, paid);
}

it('takes no sale or quote below the highest discount of a role, whatever the app of its member allows', async () => {
  const { attempt, close } = await openCounter();
  // Changes the quote and its line in one transaction, so that both reach the outbox together.
  const change = (values: object) => async (tx: SyncTransaction) => {
    await tx.update(quotes, offer, { pricesIncludeTax: true });
    await tx.update(quoteLines, line, values);
  };
  // Each entry has a name, the work and the expected code. 332,500 is exactly 5 % below 350,000.
  // Another 16,600 off is within 5 % of 332,500, but the 315,900 left is almost 10 % below the
  // list price, so discounts can't be stacked. On the quote, 350,000 off a single piece leaves
  // nothing to pay, and 700,000 off ten is 20 %. 300,000 off is still more than 5 %, but it is
  // taken because it lowers the discount that a colleague gave.
  const attempts: [string, (tx: SyncTransaction) => Promise<unknown>, string | undefined][] = [
    ['the list price', sell({ lines: [article] }), undefined],
    ['5 % less', sell({ lines: [{ ...article, unitPrice: 332_500, priceOverridden: true }] }), undefined],
    ['1 DA typed', sell({ lines: [{ ...article, unitPrice: 100, priceOverridden: true }] }), refused],
    ['1 DA that is said to be the usual price', sell({ lines: [{ ...article, unitPrice: 100 }] }), refused],
    ['5 % and 5 %', sell({ lines: [{ ...article, unitPrice: 332_500 }], discountAmount: 16_600 }), refused],
    [
      'a used phone for 1 DA',
      sell({ lines: [{ partId: null, usedDeviceId: phone, unitPrice: 100 }] }),
      refused,
    ],
    ['one piece with the discount of ten', change({ qty: 1 }), refused],
    ['a quote line for 1 DA', change({ unitPrice: 100, discountAmount: 0 }), refused],
    ['more off a quote line', change({ discountAmount: 700_000 }), refused],
    ['a correction of its name', change({ name: 'Écran noir' }), undefined],
    ['less off', change({ discountAmount: 300_000 }), undefined],
  ];
  const answers = [];
  // One after the other, because the attempts share the outbox that `attempt` empties, and most of
  // the later ones change the same quote line.
  for (const [what, work] of attempts) answers.push([what, await attempt(work)]);
  expect(answers).toEqual(attempts.map(([what, , code]) => [what, code]));
  await close();
});

it('lets a quote be corrected in which a colleague has set a price, and takes nothing more off', async () => {
  const { shop, attempt, close } = await openCounter();
  const [quoteId, screen, cover] = [newId(), newId(), newId()];
  await inShop(shop.context, sampleShop.id, async (writer) => {
    const terms = { number: 'DEV-2', issuedAt: 1, validUntil: '2026-12-31', currency: 'DZD' };
    await writer.create(quotes, { ...terms, id: quoteId });
    // About 14 % below the list price, which the cashier could not have given.
    const special = { partId: cable, name: 'Écran', unitPrice: 300_000, priceOverridden: true };
    await writer.create(quoteLines, { ...special, id: screen, quoteId, lineIndex: 1 });
    await writer.create(quoteLines, { id: cover, quoteId, lineIndex: 2, name: 'Coque', unitPrice: 100_000 });
  });
  const correct = (work: (tx: SyncTransaction) => Promise<unknown>) =>
    attempt(async (tx) => {
      await tx.update(quotes, quoteId, { pricesIncludeTax: true });
      await work(tx);
    });
  await attempt(async () => {}); // The device hears of the quote.
  // The price stays at 300,000, so nothing more is taken off each piece, although the line now has
  // two.
  expect(await correct((tx) => tx.update(quoteLines, screen, { qty: 2 }))).toBeUndefined();
  expect(await correct((tx) => tx.delete(quoteLines, cover))).toBeUndefined();
  expect(await correct((tx) => tx.update(quoteLines, screen, { unitPrice: 250_000 }))).toBe(refused);
  // Two pieces at 300,000 come to 600,000, so this would take another 10 % off a price that is
  // already special.
  expect(await correct((tx) => tx.update(quoteLines, screen, { discountAmount: 60_000 }))).toBe(refused);
  await close();
});

it('leaves prices to whoever may set them', async () => {
  const { attempt, close } = await openCounter(['cases.set_price']);
  expect(
    await attempt(sell({ lines: [{ ...article, unitPrice: 100, priceOverridden: true }] })),
  ).toBeUndefined();
  // The right to set prices covers the price of a line, not a discount on the whole sale: 35,000
  // is 10 % of 350,000 and still above the 5 % of the role.
  expect(await attempt(sell({ lines: [article], discountAmount: 35_000 }))).toBe(refused);
  await close();
});

it('takes a sale at the price that the article had when its device last heard of it', async () => {
  const { shop, attempt, close } = await openCounter();
  // The device has synced already and still sells at 350,000, which is 30 % below the new price.
  // `attempt` records the sale before it syncs.
  await inShop(shop.context, sampleShop.id, (writer) => writer.update(parts, cable, { sellPrice: 500_000 }));
  expect(await attempt(sell({ lines: [article] }))).toBeUndefined();
  await close();
});
