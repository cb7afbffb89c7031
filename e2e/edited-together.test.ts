/*
 * Checks that a form saves only what its user changed. For each entry of a table, one loop opens
 * the form, types into it, lets a colleague save something that the device is told of, then
 * something that it is not told of, and saves. The row on the server must end up with the user's
 * own value and the colleague's latest ones. Writing and telling are separate helpers, which is
 * how the test decides what the device knows. The entries run in order and several share a row, so
 * each starts from what the ones before it left.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import type { PartialRow, Row, SyncedTable } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { ShopWriter } from '../server/store/shop-writer.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press } from './steps.ts';

/**
 * The ids are made up front, because the paths and test ids in the table below contain them before
 * any row exists.
 */
const [caseId, itemId, customerId, expenseId, partId] = [1, 2, 3, 4, 5].map((time) => newId(time)) as [
  string,
  string,
  string,
  string,
  string,
];

/**
 * One form and the edits that meet in it. The user's value wins in a field that both sides change.
 * The unheard values must lie in other columns than the user's, or the final comparison would no
 * longer show that both survive.
 */
interface EditForm<T extends SyncedTable = SyncedTable> {
  readonly row: readonly [table: T, id: string];
  /** Its page, and what is pressed there. */
  readonly at: readonly [path: string, ...pressed: string[]];
  /** What somebody types, and what the row gets. */
  readonly own: readonly [field: string, typed: string, stored: PartialRow<T>];
  /** What a colleague saves meanwhile, the same field included, and where the form shows the rest. */
  readonly theirs: readonly [field: string, shown: string, PartialRow<T>];
  /** What the colleague saves next, of which the device does not hear any more. */
  readonly unheard: PartialRow<T>;
  /**
   * The button that saves. Once it has gone from the page, the form counts as closed.
   */
  readonly save: string;
}

/**
 * Checks the columns of an entry against its own table, then gives up that type so that entries of
 * different tables fit into one loop.
 */
const form = <T extends SyncedTable>(edit: EditForm<T>) => edit as unknown as EditForm;

/**
 * What is typed is in dinars and what is stored in hundredths: 7000 becomes 700_000. The fees show
 * a merge within one column: the user raises Taxi from 40_000 to 50_000 while the colleague adds
 * Film for 20_000, and the stored sum of 70_000 has both.
 */
const forms = {
  device: form({
    row: [caseItems, itemId],
    at: [`/cases/${caseId}`, 'case-item-1-menu', 'case-item-1-edit'],
    own: ['intake-item-0-color', 'Noir', { color: 'Noir' }],
    theirs: ['intake-item-0-serial', '356938', { color: 'Bleu', serialImei: '356938' }],
    unheard: { serialImei: '356939', brand: 'Samsung' },
    save: 'item-form-save',
  }),
  diagnosis: form({
    row: [caseItems, itemId],
    at: [`/cases/${caseId}`, 'case-diagnose'],
    own: ['diag-1-price', '7000', { proposedPrice: 700_000 }],
    theirs: ['diag-1-found', 'Dalle', { proposedPrice: 600_000, diagnosis: 'Dalle' }],
    unheard: { diagnosis: 'Dalle et nappe', laborPrice: 100_000 },
    save: 'diag-save',
  }),
  fees: form({
    row: [cases, caseId],
    at: [`/cases/${caseId}`, 'case-fees-edit'],
    own: ['fee-0-amount', '500', { extraFees: 70_000 }],
    theirs: ['fee-1-label', 'Film', { extraFeeLines: fees(['Taxi', 40_000], ['Film', 20_000]) }],
    unheard: { intakeNotes: 'Fragile' },
    save: 'fees-save',
  }),
  estimate: form({
    row: [cases, caseId],
    at: [`/cases/${caseId}`, 'case-estimate-edit'],
    own: ['case-estimate-input', '3000', { estimatedPrice: 300_000 }],
    theirs: ['case-estimate-input', '3000', { estimatedPrice: 200_000 }],
    // Not what is typed next: it can arrive in the middle of that.
    unheard: { priority: 'urgent' },
    save: 'case-estimate-save',
  }),
  agreement: form({
    row: [cases, caseId],
    at: [`/cases/${caseId}`, 'tvx_page.overflow', 'case-edit'],
    own: ['case-edit-notes', 'Rappeler', { intakeNotes: 'Rappeler' }],
    theirs: ['case-edit-promised-pick', '10/03/2026', { intakeNotes: '', promisedAt: march(10) }],
    unheard: { promisedAt: march(11), priority: 'normal' },
    save: 'case-edit-save',
  }),
  customer: form({
    row: [customers, customerId],
    at: [`/customers/${customerId}/edit`],
    own: ['customer-name', 'Zoubida Aït', { name: 'Zoubida Aït' }],
    theirs: ['customer-notes', 'Fidèle', { name: 'Z.', notes: 'Fidèle' }],
    unheard: { notes: 'Très fidèle', city: 'Alger' },
    save: 'customer-save',
  }),
  expense: form({
    row: [expenses, expenseId],
    at: ['/expenses', `expense-card-${expenseId}`],
    own: ['expense-label', 'Taxi', { note: 'Taxi' }],
    theirs: ['expense-amount', '450', { note: 'Bus', amount: 45_000 }],
    unheard: { amount: 50_000, category: 'transport' },
    save: 'expense-save',
  }),
  part: form({
    row: [parts, partId],
    at: [`/parts/${partId}/edit`],
    own: ['part-form-location', 'Tiroir 3', { location: 'Tiroir 3' }],
    theirs: ['part-form-sell', '1200', { location: 'Vitrine', sellPrice: 120_000 }],
    unheard: { sellPrice: 130_000, alertThreshold: 2 },
    save: 'part-form-submit',
  }),
};

it.skipIf(!hasBrowser)(
  'saves what was changed in a form, and leaves the rest to the colleagues',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    // The rows are there before the device signs in, so they come with its first copy of the shop.
    await fill(shop);
    const page = await newDevice(shop.address, { width: 390 });

    for (const [name, { row, at, own, theirs, unheard, save }] of Object.entries(forms)) {
      const [path, ...pressed] = at;
      await open(page, path);
      // Before the repair shows, the menu of its page offers nothing of it.
      if (path.startsWith('/cases/')) await fieldOf(page, 'case-detail').waitFor();
      for (const button of pressed) await press(page, button);
      const [field, typed, stored] = own;
      // Typed before the colleague saves: the news must arrive while the field already holds
      // something of the user's.
      await fieldOf(page, field).fill(typed);
      const [other, shown, saved] = theirs;
      // The colleague's change is stored first and announced after, so a device that asks at once
      // finds it.
      tellOf(shop, await change(shop, row, saved));
      // Waits until the news has reached the open form. The estimate has a single field, so there
      // this only sees the user's own text.
      await expect.poll(() => contentOf(page, other), { message: name }).toContain(shown);
      // The content is read without spaces, so the typed text loses its own: "Zoubida Aït" is
      // compared as "ZoubidaAït".
      expect(await contentOf(page, field), name).toContain(typed.replace(/\s/g, ''));

      // Nobody tells the device, so it saves from a state that is older than the server's. A form
      // that sent all its fields would undo this change.
      const version = await change(shop, row, unheard);
      await press(page, save);
      await fieldOf(page, save).waitFor({ state: 'detached' });
      // A device that hears of something newer sends at once what it would else gather for some seconds.
      tellOf(shop, version + 1);
      // Only the named columns are compared, and they must all hold in the same row at once.
      await expect.poll(() => readRow(shop, row), { message: name }).toMatchObject({ ...unheard, ...stored });
    }

    // Where the record is gone altogether, what was typed can still be read.
    await open(page, `/customers/${customerId}/edit`);
    await fieldOf(page, 'customer-notes').fill('Rappeler');
    // The first update deletes the customer. The second changes no value but still yields a
    // version, and the pull it causes shows that the deletion has been taken in.
    for (const values of [{ deletedAt: shop.context.now() }, {}]) {
      const version = await change(shop, [customers, customerId], values);
      // Counted before the device is told, or a quick pull would already be in the number and the
      // wait would never end.
      const before = pullsOf(shop);
      tellOf(shop, version);
      // Whoever asks for more has taken in what came before.
      await expect.poll(() => pullsOf(shop)).toBeGreaterThan(before);
    }
    await press(page, 'customer-save');
    await fieldOf(page, 'customer-save-error').waitFor();
    expect(await contentOf(page, 'customer-notes')).toBe('Rappeler');
  },
);

/**
 * Counts the pulls of all devices, which is enough here because the test has only one.
 */
const pullsOf = ({ requests }: TestShop) =>
  requests.filter((request) => request.includes('/sync/pull')).length;

const fieldOf = (page: Page, testId: string) => page.getByTestId(testId).locator('visible=true');

/**
 * Reads fields, buttons and plain text alike. A button has a value too, but an empty one, so its
 * text is used instead. Marks of direction and all spaces go, so an amount shown as "1 200" can be
 * compared with "1200".
 */
async function contentOf(page: Page, testId: string): Promise<string> {
  const text = await fieldOf(page, testId).evaluate((field) =>
    'value' in field && typeof field.value === 'string'
      ? field.value || field.textContent
      : field.textContent,
  );
  return withoutMarks(text ?? '').replace(/\s/g, '');
}

/** Returns the version that this gives the shop. */
function change(
  { context: { database, now } }: TestShop,
  [table, id]: EditForm['row'],
  values: PartialRow<SyncedTable>,
): Promise<number> {
  // Writes on the server as a colleague's device would have it written. The caller decides whether
  // the version is passed on to tellOf.
  return database.transaction((tx) => new ShopWriter(tx, sampleShop.id, now()).update(table, id, values));
}

/**
 * Announces a version and writes nothing, so it can also name one that no change has been given
 * yet.
 */
function tellOf({ context }: TestShop, version: number): void {
  context.channels.nudge(sampleShop.id, version, undefined);
}

function readRow({ context }: TestShop, [table, id]: EditForm['row']): Promise<Row<SyncedTable> | undefined> {
  // Reads the server's row, not the device's copy. The time is 0 because nothing is written with
  // it.
  return context.database.transaction((tx) => new ShopWriter(tx, sampleShop.id, 0).read(table, id));
}

function march(day: number): number {
  // Months count from 0, so 2 is March. 17:00 UTC is still the same day in Algeria, so march(10)
  // shows as 10/03/2026.
  return Date.UTC(2026, 2, day, 17);
}

function fees(...lines: readonly [label: string, amount: number][]): string {
  // The label is also the id, so Taxi is the same line in the first data and in what the colleague
  // saves, and can be merged.
  return JSON.stringify(lines.map(([label, amount]) => ({ id: label, type: 'other', label, amount })));
}

/**
 * Creates the rows that the forms edit, in one transaction and with each row after those it refers
 * to. Their first values differ from what the colleague saves: the part costs 100_000 here and
 * 120_000 later, so seeing 1200 proves that the news came in.
 */
async function fill({ context: { database, now } }: TestShop): Promise<void> {
  await database.transaction(async (tx) => {
    const shop = new ShopWriter(tx, sampleShop.id, now());
    const branchId = sampleShop.branches[0].id;
    const phone = { phone: '+213779912837', phoneDigits: '213779912837', nationalDigits: '0779912837' };
    await shop.create(customers, { id: customerId, name: 'Zoubida', primaryPhone: phone.phone });
    await shop.create(customerPhones, { ...phone, customerId, isPrimary: true });
    const intake = { receivedAt: now(), statusChangedAt: now(), currency: 'DZD', trackingToken: 't' };
    const repair = { reference: 'MNT-000001', customerId, branchId, extraFeeLines: fees(['Taxi', 40_000]) };
    await shop.create(cases, { ...intake, ...repair, id: caseId, status: 'inspected' });
    // The repair's own id also serves as that of its cycle. The item index of 1 is the one in the
    // test ids case-item-1-edit and diag-1-price.
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'MNT-000001-1', branchId };
    await shop.create(caseItems, { ...device, id: itemId, reportedProblem: 'Écran cassé' });
    const cost = { amount: 40_000, currency: 'DZD', method: 'cash', spentAt: now(), branchId } as const;
    await shop.create(expenses, { ...cost, id: expenseId, category: 'other', note: 'Bus' });
    await shop.create(parts, { id: partId, name: 'Batterie', sku: 'BAT-1', sellPrice: 100_000 });
  });
}
