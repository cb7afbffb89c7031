/*
 * Checks that what a repair costs, what was paid and what is left agree wherever they are worked
 * out. Each case plays a short history through `openShop`, syncs, and compares the repair's
 * balance, a bill worked out anew, the customer's account and the last receipt with one set of
 * expected sums. A second table checks when a receipt names the stamp duty. The tables are in
 * dinars, while the figures read from the database are hundredths.
 */
import { expect, it } from 'vitest';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { defaultZone } from '#core/time/zone.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { receiptedPayments } from '#documents/cases/case-documents-data.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { readDocument } from '#documents/testing/read-document.ts';
import { someShop } from '#documents/testing/some-papers.ts';
import { readBilledCase } from '#features/cases/data/bill/case-content.ts';
import { caseFigures } from '#features/cases/data/bill/case-figures.ts';
import { readCaseBalance, readCustomerMoney } from '#features/payments/data/index.ts';
import { type OpenShop, openShop } from './open-shop.ts';

/** In dinars. What is left is negative while the repair holds more than it costs. */
interface Sums {
  readonly billed: number;
  readonly paid: number;
  readonly left: number;
  /** The customer's credit, which no repair holds. */
  readonly credit?: number;
}

it.each<[string, (shop: OpenShop) => Promise<string>, Sums]>([
  [
    'a repair that was paid before it had a price',
    async ({ register, pay, work }) => {
      const id = await register();
      await pay(id, 3000);
      await work(id, [5000]);
      await pay(id, 500);
      return id;
    },
    { billed: 5000, paid: 3500, left: 1500 },
  ],
  [
    'one that was paid, and whose price was refused',
    async ({ register, pay, work }) => {
      const id = await register();
      await pay(id, 3000);
      // Nothing is billed, so the repair holds the whole 3000 and -3000 is left. The money stays
      // with the repair, which is why no credit is expected.
      await work(id, ['refused']);
      return id;
    },
    { billed: 0, paid: 3000, left: -3000 },
  ],
  [
    'a refused one with a fee',
    async ({ takeIn, charge }) => {
      const id = await takeIn('refused');
      // The fee must not show in the sums: the only device was refused, so 0 is billed despite
      // these 500.
      await charge(id, 500);
      return id;
    },
    { billed: 0, paid: 0, left: 0 },
  ],
  [
    'one that was given up while it waited, and partly paid after all',
    async ({ takeIn, writeOff, pay }) => {
      const id = await takeIn(4000);
      await writeOff(id, 4000);
      // The payment takes the place of part of the write-off: `paidTotal` is 4000, of which 2500
      // remain given up, and the difference is the 1500 expected as paid.
      await pay(id, 1500);
      return id;
    },
    { billed: 4000, paid: 1500, left: 0 },
  ],
  [
    'the second of two that were paid together',
    async ({ takeIn, payOnAccount }) => {
      await takeIn(3000);
      const id = await takeIn(4000);
      // The first repair takes 3000 of the 5000, so 2000 reach this one and 2000 are left.
      await payOnAccount(5000);
      return id;
    },
    { billed: 4000, paid: 2000, left: 2000 },
  ],
  [
    'a delivered one that was paid twice, and refunded once',
    async ({ repair, pay, refund }) => {
      const id = await repair(4000);
      await pay(id, 4000);
      await pay(id, 4000);
      await refund(id, 4000);
      return id;
    },
    { billed: 4000, paid: 4000, left: 0 },
  ],
  [
    'a delivered one that was paid too much',
    async ({ repair, pay }) => {
      const id = await repair(4000);
      // 4000 settle the repair, and the other 500 become the customer's credit.
      await pay(id, 4500);
      return id;
    },
    { billed: 4000, paid: 4000, left: 0, credit: 500 },
  ],
])('names the same sums everywhere: %s', async (_, live, { credit = 0, ...sums }) => {
  const shop = await openShop();
  const id = await live(shop);
  const { counter, customerId } = shop;
  await counter.sync();
  const { database, member } = counter.device;
  const dinars = (billed: number, paid: number, left: number) => ({
    billed: billed / 100,
    paid: paid / 100,
    left: left / 100,
  });

  const repair = (await readCaseBalance(database, member, id))!;
  const { billedTotal, paidTotal, givenUp, balance } = repair;
  // `paidTotal` counts debt that was given up as settled, so that part is taken off to get the
  // money that was really paid.
  expect(dinars(billedTotal, paidTotal - givenUp, balance)).toEqual(sums);

  // The hand-over works the bill out anew, as its fees may change.
  const { content, terms } = (await readBilledCase(database, member, id))!;
  const { total } = caseFigures(content, terms);
  // The rest is taken from the full `paidTotal`, as debt that was given up is no longer owed
  // either.
  expect(dinars(total.billedTotal, paidTotal - givenUp, total.billedTotal - paidTotal)).toEqual(sums);

  const account = await readCustomerMoney(database, member, customerId);
  // A repair that isn't among the open ones counts as owing 0.
  const owed = account.openCases.find(({ caseId }) => caseId === id)?.balance ?? 0;
  // The account shows no negative debt, so -3000 left is compared as 0.
  expect([owed / 100, account.credit / 100]).toEqual([Math.max(0, sums.left), credit]);

  // Before there is a price, a receipt names only the deposit.
  const rest = /Reste à payer \| (.*)/.exec((await lastReceipt(shop, id)) ?? '')?.[1];
  // French number formatting can group digits with no-break spaces. They become plain ones, as in
  // `lastReceipt`, so 1500 reads `1 500 DA`.
  const owing = sums.left > 0 ? `${sums.left.toLocaleString('fr').replace(/\s/g, ' ')} DA` : '—';
  // Without a billed amount the line must be absent. That also holds if nothing was paid and there
  // is no receipt at all.
  expect(rest).toBe(sums.billed > 0 ? owing : undefined);
});

it.each<[string, number, number, boolean]>([
  ['only this repair', 3000, 3000, true],
  ['another one, too', 3000, 7000, false],
  ['more than it costs', 3000, 3500, false],
])('names the stamp duty of a payment on account that covered %s', async (_, price, paid, isNamed) => {
  const shop = await openShop({ 'tax.stamp_duty_enabled': true });
  const id = await shop.takeIn(price);
  // Only 7000 is above 3000 + 1000, so only then does a second repair exist to take the other
  // 4000. With 3500, the extra 500 belong to no repair.
  if (paid > price + 1000) await shop.takeIn(4000);
  await shop.payOnAccount(paid);
  await shop.counter.sync();
  expect((await lastReceipt(shop, id))!.includes('Droit de timbre | 30 DA')).toBe(isNamed);
});

/** The receipt that a customer got last for this repair. */
async function lastReceipt({ counter }: OpenShop, caseId: string): Promise<string | undefined> {
  const { database, member } = counter.device;
  const rows = (await readCaseRows(database, member, caseId))!;
  const data = { ...rows, shop: someShop, zone: defaultZone, now: 0, trackingLink: undefined };
  // Entries that aren't above zero are passed over, and without a positive one there is no receipt
  // to show.
  const last = receiptedPayments(data.payments).findLast(({ amount }) => amount > 0);
  if (!last) return undefined;
  const settings = resolveDocumentPrintSettings({}, 'payment_receipt');
  const receipt = buildDocument(data, 'payment_receipt', { settings, printCount: 0, paymentId: last.id });
  // Plain spaces let the tests search for text such as `30 DA`, whichever kind of space the
  // document puts there.
  return withoutMarks(readDocument(receipt)).replace(/[\u00a0\u202f]/g, ' ');
}
