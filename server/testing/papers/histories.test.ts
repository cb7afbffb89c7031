/*
 * Plays histories of repairs, sales and payments against a simulated shop, and compares the papers
 * and reports with amounts worked out by hand. The table of histories feeds one shared test:
 * January is played, its documents are kept, the clock moves to February, the story goes on, and
 * January's documents are read again. What was once issued has to stay as it was, while balances
 * and new invoices follow the later events. The tests after it take single situations where
 * devices sync late, clocks are corrected or customers are merged. They write through a device's
 * writer without syncing when the server mustn't know of a change yet.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { customPeriod } from '#core/time/period.ts';
import { defaultZone } from '#core/time/zone.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { readDocument } from '#documents/testing/read-document.ts';
import { someShop } from '#documents/testing/some-papers.ts';
import { editDevice } from '#features/cases/data/edits/edit-devices.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { mergeCustomers } from '../../customers/merge.ts';
import { readStatement } from '../../customers/statement.ts';
import { readAccounts } from '../../exports/read-accounts.ts';
import {
  changedInvoices,
  misaddedInDinars,
  misprintedPapers,
  readIssuedInvoices,
  readReceipts,
} from '../checks/misprinted-papers.ts';
import { misreportedMoney } from '../checks/misreported-money.ts';
import { type OpenShop, openShop } from './open-shop.ts';

// What customers, accountants and tax inspectors read after some odd histories. The expected amounts were calculated by
// hand.

interface History {
  /**
   * Applied when the shop is opened, before January. Histories whose settings change on the way
   * call set instead.
   */
  readonly settings?: Readonly<Record<string, unknown>>;
  /** Returns the repair that February continues with. */
  readonly january: (shop: OpenShop) => Promise<string>;
  /**
   * Gets the string that January returned, whatever it identifies: some histories hand over a
   * payment or a sale because that is what February reverses or takes back.
   */
  readonly february: (shop: OpenShop, id: string) => Promise<unknown>;
  /** The invoices in the accountant's file, in dinars: the total, and the amount paid by the end of the month. */
  readonly invoices: Readonly<Record<string, readonly [total: number, paid: number]>>;
  /** What the customer owes in the end. Negative for a credit. */
  readonly owes: number;
}

/**
 * Prices are entered without tax here, so tax is added on top of them: 1,000 becomes 1,190 at 19
 * %.
 */
const taxed = { 'tax.enabled': true, 'tax.prices_include_tax': false };

/**
 * The shop's helpers take dinars, like the expected amounts. Values written directly to rows or
 * settings are in hundredths, so 155_000 is 1,550 dinars.
 */
const histories: Readonly<Record<string, History>> = {
  'a repair that comes back twice': {
    async january({ repair, pay }) {
      const id = await repair(11_900);
      await pay(id, 11_900);
      return id;
    },
    // The first return is paid ahead, before its price of 1,000 is known. The second costs 2,500
    // and stays unpaid, which is the whole debt. Each return gets its own invoice with a suffix to
    // the first number.
    async february({ bringBack, pay, work, handOver }, id) {
      await bringBack(id);
      await pay(id, 1000);
      await work(id, [1000]);
      await handOver(id);
      await bringBack(id, 2500);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [11_900, 11_900], 'FAC-000001-R1': [1000, 1000], 'FAC-000001-R2': [2500, 0] },
    owes: 2500,
  },
  'a cheque that bounces once some of it was given back in cash': {
    // Hands over the id of the cheque's payment, since February has to reverse that payment. The
    // repair is looked up there as the only case.
    async january({ repair, pay }) {
      const id = await repair(5000);
      return pay(id, 5000, 'cheque');
    },
    async february({ counter, refund, reverse }, paymentId) {
      const [repair] = await counter.all(cases);
      await refund(repair!.id, 2000);
      // The bounced cheque leaves 5,000 unpaid again, and the 2,000 given out in cash is owed too:
      // 7,000. January's invoice still says paid, because it was at the end of that month.
      await reverse(paymentId);
    },
    invoices: { 'FAC-000001': [5000, 5000] },
    owes: 7000,
  },
  'one refused device of three, with a fee, a discount and tax on top, and a return': {
    settings: taxed,
    async january({ counter, takeIn, charge, handOver }) {
      const id = await takeIn(10_000, 'refused', 5000);
      await charge(id, 500);
      // The discount of 1,550 is a tenth of 15,500 and is spread over the fee as well. The devices
      // come to 15,000 less 1,500, so tax is 19 % of 13,500, or 2,565. With 13,950 before tax that
      // makes 16,515.
      await counter.stock((shop) => shop.update(cases, id, { discountAmount: 155_000 }));
      await handOver(id);
      return id;
    },
    async february({ bringBack, charge, handOver }, id) {
      await bringBack(id, 2000, 'refused', 'refused');
      await charge(id, 800);
      await handOver(id);
    },
    // First 15,500 less 1,550, with 19 % tax except on the fee. Then 2,000 with 380 tax, and the taxi.
    invoices: { 'FAC-000001': [16_515, 0], 'FAC-000001-R1': [3180, 0] },
    owes: 19_695,
  },
  'a debt that is given up, and paid after all': {
    async january({ repair, pay, writeOff }) {
      const id = await repair(6000);
      await pay(id, 2000);
      await writeOff(id, 4000);
      return id;
    },
    // The payment takes the place of the debt that was given up, so the customer ends at 0 and not
    // with a credit of 4,000. The invoice keeps the 2,000 that were paid by the end of January.
    february: ({ pay }, id) => pay(id, 4000),
    invoices: { 'FAC-000001': [6000, 2000] },
    owes: 0,
  },
  'one payment for two repairs and a sale, of which one repair comes back': {
    async january({ repair, sell, payOnAccount }) {
      const id = await repair(3000);
      await repair(4000);
      await sell(900);
      // The repairs and the sale take 7,900 of the 8,000, and 100 stay as credit. The return for
      // 700 therefore leaves a debt of 600, though its invoice shows nothing as paid.
      await payOnAccount(8000);
      return id;
    },
    async february({ bringBack, handOver }, id) {
      await bringBack(id, 700);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [3000, 3000], 'FAC-000001-R1': [700, 0], 'FAC-000002': [4000, 4000] },
    owes: 600,
  },
  'credit that pays for a sale and a repair, and whose cheque bounces': {
    async january({ payOnAccount, sell, repair, pay }) {
      await sell(900);
      // Of the 6,900, 900 cover the sale and 6,000 remain as credit, which then pays for the
      // repair. When the cheque bounces, both are open again and the customer owes the full 6,900.
      const cheque = await payOnAccount(6900, 'cheque');
      const id = await repair(6000);
      await pay(id, 6000, 'customer_credit');
      return cheque;
    },
    february: ({ reverse }, cheque) => reverse(cheque),
    invoices: { 'FAC-000001': [6000, 6000] },
    owes: 6900,
  },
  'a sale that is taken back in another month': {
    async january({ sell }) {
      return sell(1700);
    },
    // A sale has no line among the expected invoices, so this history is judged by its balance and
    // by the general checks.
    february: ({ takeBack }, sale) => takeBack(sale),
    invoices: {},
    owes: 0,
  },
  'a sale that is never paid, given up, and taken back in another month': {
    async january({ sell, writeOffAll }) {
      const sale = await sell(1700);
      // The 1,700 are already given up when the goods come back. Taking them back mustn't credit
      // the amount a second time, which would leave the customer with -1,700.
      await writeOffAll();
      return sale;
    },
    february: ({ takeBack }, sale) => takeBack(sale),
    invoices: {},
    owes: 0,
  },
  'a customer who turns out to be another': {
    async january({ repair, pay }) {
      const id = await repair(6000);
      await pay(id, 2500);
      return id;
    },
    february: ({ counter, customerId }) =>
      counter.stock(async (shop) => {
        const double = await shop.create(customers, { name: 'Amin Toumi' });
        const [kept, gone] = [await shop.read(customers, customerId), await shop.read(customers, double)];
        // The customer with the repair is kept, and the empty double is merged into them. The
        // third and fourth arguments aren't interchangeable with each other: the first of the two
        // survives. The debt stays 6,000 less 2,500.
        await mergeCustomers(shop, kept!, gone!, { choices: {}, userId: 'amel' });
      }),
    invoices: { 'FAC-000001': [6000, 2500] },
    owes: 3500,
  },
  'two rates of tax, and a percentage off': {
    settings: taxed,
    async january({ counter, takeIn, handOver }) {
      const id = await takeIn(4303, 2207);
      // Devices come in order of creation, then of id. It matters which one gets the lower rate,
      // because the two have different prices.
      const [, second] = await counter.all(caseItems);
      await counter.stock(async (shop) => {
        // Rates are in hundredths of a percent: 900 is 9 %, and the discount of 333 below is 3.33
        // %. The sum of 7,275.57 is rounded to 7,276, which leaves 276 after a payment of 7,000.
        await shop.update(caseItems, second!.id, { taxRateBp: 900 });
        await shop.update(cases, id, { discountPercentBp: 333 });
      });
      await handOver(id);
      return id;
    },
    february: ({ pay }, id) => pay(id, 7000),
    // 6,510 less 216.78, with 790.33 and 192.02 of tax.
    invoices: { 'FAC-000001': [7276, 0] },
    owes: 276,
  },
  'a return that was paid ahead, and costs less': {
    async january({ repair, pay, bringBack, payOnAccount }) {
      const id = await repair(3000);
      await pay(id, 3000);
      await bringBack(id);
      // Paid before the return has a price. It then costs 1,200, so 800 of this are left over, and
      // with the 4,000 on account the credit is 4,800. The invoice shows 1,200 as paid, not 2,000.
      await pay(id, 2000);
      await payOnAccount(4000);
      return id;
    },
    async february({ work, handOver }, id) {
      await work(id, [1200]);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [3000, 3000], 'FAC-000001-R1': [1200, 1200] },
    owes: -4800,
  },
  'a shop that charges tax from February on': {
    async january({ repair, pay }) {
      const id = await repair(6000);
      await pay(id, 6000);
      return id;
    },
    async february({ set, bringBack, handOver }, id) {
      // Has to come before the return begins, as a visit keeps the terms it started with. The
      // return is 1,000 plus 190 tax, while January's 6,000 stay without any.
      await set(taxed);
      await bringBack(id, 1000);
      await handOver(id);
    },
    // Each visit has the terms of the day when it began.
    invoices: { 'FAC-000001': [6000, 6000], 'FAC-000001-R1': [1190, 0] },
    owes: 1190,
  },
  'a shop that begins to charge tax while a repair is done, paid and handed over without a connection': {
    january: ({ counter, repair, pay, set }) =>
      counter.offline(async () => {
        const id = await repair(4303);
        await pay(id, 4303);
        await set(taxed);
        return id;
      }),
    february: ({ bringBack }, id) => bringBack(id),
    invoices: { 'FAC-000001': [4303, 4303] },
    owes: 0,
  },
  'a shop that rounds to 50 dinars from February on': {
    async january({ repair, pay }) {
      // The first repair is paid in full, the second is left open and handed to February. Since
      // 4,303 is no multiple of 50, rounding either of them anew would show in the invoices or in
      // the remaining 4,000.
      await pay(await repair(4303), 4303);
      return repair(4303);
    },
    async february({ set, pay }, id) {
      await set({ 'pricing.round_total_to': 5000 });
      await pay(id, 303);
    },
    invoices: { 'FAC-000001': [4303, 4303], 'FAC-000002': [4303, 0] },
    owes: 4000,
  },
  'a visit that comes to nothing once it is rounded': {
    settings: { 'pricing.round_total_to': 100_000 },
    // Totals are rounded to 1,000 dinars here, so 300 becomes 0 and no invoice is expected.
    january: ({ repair }) => repair(300),
    async february({ set, bringBack, handOver }, id) {
      // Rounding to single dinars from now on mustn't bring the 300 back. The return is free, so
      // it gets no invoice either.
      await set({ 'pricing.round_total_to': 100 });
      await bringBack(id, 0);
      await handOver(id);
    },
    invoices: {},
    owes: 0,
  },
  'two visits at the same price, with tax on top': {
    settings: taxed,
    january: ({ repair }) => repair(1903),
    // Each visit is rounded on its own: 1,903 plus 19 % is 2,264.57, so 2,265, and twice that is
    // 4,530. Taxing both together would give 4,529.
    async february({ bringBack, handOver }, id) {
      await bringBack(id, 1903);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [2265, 0], 'FAC-000001-R1': [2265, 0] },
    owes: 4530,
  },
  'a taxi for the first visit, and another for a return that is refused': {
    async january({ takeIn, charge, handOver }) {
      const id = await takeIn(5000);
      await charge(id, 500);
      await handOver(id);
      return id;
    },
    async february({ bringBack, charge, handOver }, id) {
      await bringBack(id, 'refused');
      // This fee is expected to change nothing: the return has no invoice, and the debt stays at
      // 5,000 plus the first taxi of 500. In the history with three devices the later fee counts,
      // as one device of that return was repaired.
      await charge(id, 800);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [5500, 0] },
    owes: 5500,
  },
  'a debt that is given up, and a return that is cancelled once something was paid for it': {
    async january({ repair, writeOff }) {
      const id = await repair(4000);
      await writeOff(id, 4000);
      return id;
    },
    async february({ bringBack, pay, cancel }, id) {
      await bringBack(id);
      // Once the return is cancelled, these 500 belong to no visit. They stay as a credit and
      // aren't used for the 4,000 that were given up.
      await pay(id, 500);
      await cancel(id);
    },
    invoices: { 'FAC-000001': [4000, 0] },
    owes: -500,
  },
  'a return that is cancelled, and another': {
    async january({ repair, pay }) {
      const id = await repair(6000);
      await pay(id, 6000);
      return id;
    },
    async february({ bringBack, cancel, handOver }, id) {
      await bringBack(id);
      // The cancelled return uses up its place, so the next one is numbered R2 and no invoice R1
      // is expected.
      await cancel(id);
      await bringBack(id, 1000);
      await handOver(id);
    },
    invoices: { 'FAC-000001': [6000, 6000], 'FAC-000001-R2': [1000, 0] },
    owes: 1000,
  },
};

it.each(Object.entries(histories))('%s: all adds up, and January stays what it was', async (_, history) => {
  const shop = await openShop(history.settings);
  const { counter, customerId } = shop;
  const { database } = counter.server;
  const id = await history.january(shop);
  // These three snapshots must be taken before the clock moves on, since the checks below compare
  // them with the same readings after February.
  const issued = await readIssuedInvoices(database);
  const handedOut = await readMonth(shop, '01');
  const receipts = await readReceipts(database);
  // The clock moves by a duration, so this is the distance to 10 February 2026. Months count from
  // zero here as well.
  counter.pass(Date.UTC(2026, 1, 10) - counter.now());
  await history.february(shop, id);

  expect(await misprintedPapers(database)).toEqual([]);
  expect(await misaddedInDinars(database)).toEqual([]);
  expect(await misreportedMoney(database)).toEqual([]);
  expect(changedInvoices(issued, await readIssuedInvoices(database))).toEqual([]);
  expect(await readMonth(shop, '01')).toEqual(handedOut);
  // A payment that was reversed has no receipt any more.
  const kept = [...(await readReceipts(database))].filter(([number]) => receipts.has(number));
  // Both sides are cut down to the receipts that exist before and after. A receipt may disappear,
  // but one that remains must have the same content.
  expect(kept).toEqual([...receipts].filter(([number]) => kept.some(([one]) => one === number)));

  const { accounts, statement } = await readMonth(shop, '02');
  // Joins the invoices of both months, so an amount paid in February doesn't raise the paid amount
  // of an invoice from January.
  const invoices = [...handedOut.accounts.invoices, ...accounts.invoices].map(
    ({ number, total, paid }) => [number, [total / 100, paid / 100]] as const,
  );
  const { balanceCache } = await counter.read(customers, customerId);
  expect(Object.fromEntries(invoices)).toEqual(history.invoices);
  // The balance stored with the customer, as the device has it, and the one that the statement
  // adds up are compared separately with the amount worked out by hand.
  expect([balanceCache / 100, Number(statement.closing_balance) / 100]).toEqual([history.owes, history.owes]);
  expect(statement.opening_balance).toBe(handedOut.statement.closing_balance);
});

// The server can't number the return while it doesn't know of the handover, and another device
// changes the price in the meantime. The number and the final total appear when the first device
// syncs, two days later.
it('numbers a visit that ended without a connection once the server knows what it cost, in the file of that day', async () => {
  const shop = await openShop();
  const { counter } = shop;
  const { device, server } = counter;
  const id = await shop.repair(3000);
  await shop.bringBack(id, 2000);
  const invoicesOf = (day: string) =>
    readAccounts(server.database, device.member, customPeriod(day, day)).then(({ invoices }) => invoices);
  // Reads the device's own database, so it shows which number a paper printed here would have at
  // that moment.
  const numbersHere = async () =>
    billedVisits((await readCaseRows(device.database, device.member, id))!).map((visit) => [
      visit.invoiceNumber,
      visit.total,
    ]);

  const today = '2026-01-01';
  // Goes through the writer and not through act, which would sync at once. Nothing is paid, so the
  // handover has to allow a debt.
  await device.writer.transaction(handOverCase, { caseId: id, leavesDebt: true, today });
  expect(await numbersHere()).toEqual([
    ['FAC-000001', 300_000],
    [null, 200_000],
  ]);
  const before = await invoicesOf(today);
  expect(before.map(({ number }) => number)).toEqual(['FAC-000001']);
  const colleague = counter.beside('karim');
  // The colleague's device must fetch the repair before it can add a fee. Its change reaches the
  // server first, so the return costs 2,000 plus 800 when the handover arrives.
  await colleague.device.sync('good');
  const fee = { id: newId(), type: 'delivery', label: 'Taxi', amount: 80_000 } as const;
  await colleague.act((tx) => setExtraFees(tx, id, [fee], []));
  counter.pass(2 * DAY);
  await device.sync('good');
  expect((await numbersHere())[1]).toEqual(['FAC-000001-R1', 280_000]);
  // The file of 1 January may already be with the accountant and stays as it was. The late invoice
  // goes into the file of the day when the server learned of it, while its closing time below
  // still says 1 January.
  expect(await invoicesOf(today)).toEqual(before);
  const [late] = await invoicesOf('2026-01-03');
  expect(late).toMatchObject({ number: 'FAC-000001-R1', total: 280_000 });
  expect(dayOf(late!.closedAt, defaultZone)).toBe(today);
});

it('keeps the number on an invoice when a clock that was ahead is set right', async () => {
  const { counter, repair } = await openShop();
  const { device } = counter;
  const id = await repair(3000);
  // A negative duration sets the clock back, to 31 December 2025. The next sync thus happens at a
  // time before the handover that gave the invoice its number.
  counter.pass(-DAY);
  await device.sync('good');
  const [visit] = billedVisits((await readCaseRows(device.database, device.member, id))!);
  expect(visit?.invoiceNumber).toBe('FAC-000001');
});

it('keeps a correction of a device for its repair, and the invoice as it was issued before anybody heard of it', async () => {
  const shop = await openShop();
  const { counter } = shop;
  const bench = counter.beside('karim');
  const caseId = await shop.takeIn(3000);
  await bench.sync();
  const { id: itemId } = (await bench.all(caseItems))[0]!;
  const input = { problem: 'Vitre', color: 'Noir' };
  // Isn't synced yet, so the invoice is issued while the server still has the old description of
  // the device.
  await bench.device.writer.transaction(editDevice, { caseId, itemId, input });
  await shop.handOver(caseId);
  const issued = await readIssuedInvoices(counter.server.database);
  expect(issued.size).toBe(1);
  // The bench pushes its correction first, and only then can the counter fetch it. In the other
  // order the counter would still lack the new values.
  await bench.sync();
  await counter.sync();
  for (const { device, read } of [counter, bench]) {
    expect(await read(caseItems, itemId)).toMatchObject({ reportedProblem: 'Vitre', color: 'Noir' });
    expect(changedInvoices(issued, await readIssuedInvoices(device.database))).toEqual([]);
  }
});

// The first row lets the invoiced customer disappear into a company, the second keeps them but
// gives them the company's name and tax number. The paper and the file have to name the customer
// as on the day of issue in both cases.
it.each([
  ['were merged into another', true],
  ['took the name of another in a merge', false],
])('names the same customer on an invoice, and in the file of its day, once they %s', async (_, leaves) => {
  const shop = await openShop();
  const { counter, customerId } = shop;
  const { device, server } = counter;
  const caseId = await shop.repair(3000);
  const read = async () => {
    const repair = (await readCaseRows(device.database, device.member, caseId))!;
    // The time, the zone and the shop are fixed, so two readings can differ only through the
    // stored data.
    const data = { ...repair, shop: someShop, zone: defaultZone, now: 0, trackingLink: undefined };
    const settings = resolveDocumentPrintSettings({}, 'invoice');
    const paper = readDocument(buildDocument(data, 'invoice', { settings, printCount: 0 }));
    const today = customPeriod('2026-01-01', '2026-01-01');
    return { paper, file: (await readAccounts(server.database, device.member, today)).invoices };
  };
  const issued = await read();
  expect(issued.paper).toContain('Amine Toumi');
  await counter.stock(async (writer) => {
    const company = await writer.create(customers, { name: 'SARL Toumi', nif: '000016001234567' });
    const both = [(await writer.read(customers, company))!, (await writer.read(customers, customerId))!];
    // The first one is kept. Unreversed that is the company, and reversed it is the invoiced
    // customer, who then takes over the two chosen fields from the company.
    const [kept, gone] = leaves ? both : both.reverse();
    const choices = leaves ? {} : { name: 'source', nif: 'source' };
    await mergeCustomers(writer, kept!, gone!, { choices, userId: 'amel' });
  });
  expect(await read()).toEqual(issued);
});

it('leaves an invoice as paid in the file of a day though a device tells later that the payment was deleted', async () => {
  const shop = await openShop();
  const { device, server, pass } = shop.counter;
  const payment = { id: await shop.pay(await shop.repair(3000), 1000), reason: 'Erreur' };
  const fileOfToday = () =>
    readAccounts(server.database, device.member, customPeriod('2026-01-01', '2026-01-01'));
  const handedOut = await fileOfToday();
  expect(handedOut.invoices).toMatchObject([{ total: 300_000, paid: 100_000 }]);
  // Written on the device on 1 January but synced on 3 January, when the file of the first day has
  // already been read. The payment then disappears from the device's list, and the file still
  // shows 1,000 of 3,000 as paid.
  await device.writer.transaction(deletePayment, payment);
  pass(2 * DAY);
  await device.sync('good');
  expect(await shop.counter.all(payments)).toEqual([]);
  expect(await fileOfToday()).toEqual(handedOut);
});

/** The shop's documents about a month: the customer's statement and the accountant's file. */
function readMonth({ counter, customerId }: OpenShop, month: string) {
  // Both periods end on the 28th, the last day of February 2026. For January that is enough,
  // because the shared test plays it at the start of the month.
  const period = customPeriod(`2026-${month}-01`, `2026-${month}-28`);
  // Reads both documents in one server transaction, so they describe the same state. The sync that
  // follows also brings the device up to date before its balance is read.
  return counter.stock(async (shop) => ({
    statement: await readStatement(shop, (await shop.read(customers, customerId))!, period),
    accounts: await readAccounts(shop.tx, counter.device.member, period),
  }));
}
