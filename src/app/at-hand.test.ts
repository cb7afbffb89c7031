/*
 * Searches one filled database through the fields of several features and checks that each finds
 * the right row for what a person would type, say or scan. The database is filled once, and one
 * container with a session holding the full set of permissions serves the tests. Ids start with
 * the person or part they belong to, so a result can be checked by its prefix alone. The main
 * table pairs an input with that prefix and the names of the fields that promise to find it. The
 * last tests cover scanned codes that must lead to exactly one repair, payer or device.
 */
import { beforeAll, expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { Container, type LiveProvider, override } from '#core/providers/index.ts';
import type { FilteredList, ListFilter } from '#core/shop/filtered-list.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { activeCases } from '#features/cases/data/lists/active-cases.ts';
import { closedCases } from '#features/cases/data/lists/closed-cases.ts';
import { caseMatchesProvider, findCaseByCode } from '#features/cases/data/lookup/find-cases.ts';
import { findPayer } from '#features/cases/data/lookup/find-payer.ts';
import { readScannedCode, type ScannedCode } from '#features/cases/data/lookup/scanned-code.ts';
import { customerList } from '#features/customers/data/customer-list.ts';
import { customerMatchesProvider } from '#features/customers/data/customer-matches.ts';
import { partList } from '#features/parts/data/catalogue/part-list.ts';
import { paymentsOfDays } from '#features/payments/data/payments-of-days.ts';
import { quoteList } from '#features/quotes/data/list/quote-list.ts';
import { galleryList } from '#features/sales/data/gallery/gallery.ts';
import { salesOfDays } from '#features/sales/data/history/sales-of-days.ts';
import { findDeviceByCode } from '#features/used-devices/data/stock/for-sale.ts';
import { usedDeviceList } from '#features/used-devices/data/stock/used-device-list.ts';

// What people have in hand when they look for something, and every field that promises to find it. Ids begin with whom or what
// the row is about.

const now = Date.now();
/**
 * The position in this list also picks the IMEI and the numbers in fill: index 0 gets repair 41,
 * index 1 repair 42, index 2 repair 43. Reordering it breaks the expectations below.
 */
const people = [
  { id: 'fatima', name: 'Fatima-Zohra Aït-Ahmed', phone: '+213555123456', national: '0555123456' },
  { id: 'mhamed', name: 'M’hamed Ben Ali', phone: '+33612345678', national: '0612345678' },
  { id: 'kader', name: 'عبد القادر بوضياف', phone: '+213661987654', national: '0661987654' },
];
/** In groups, as the phone shows it, and without. */
const imeis = ['35 209900 176148 1', '356938035643809', '49-015420-323751-8'];

const paid = { amount: 100, type: 'final' } as const;
/**
 * Pads to six digits, so number('MNT', 41) is MNT-000041. Longer values are not cut.
 */
const number = (prefix: string, value: number) => `${prefix}-${String(value).padStart(6, '0')}`;

let container: Container;

beforeAll(async () => {
  const db = testDatabase();
  await fill(db);
  // Holding the full set of permissions keeps a lookup from coming back empty for lack of a right.
  const session = someSession({ permissions: new Set(permissions) });
  container = new Container([
    override(appDatabaseProvider, () => db),
    override(currentSessionProvider, () => session),
  ]);
});

async function fill(db: Database): Promise<void> {
  // A higher number means an earlier receipt, and row comes last so that it can override the
  // defaults.
  const repair = (id: string, customerId: string, value: number, row = {}) =>
    someRow(cases, { id, customerId, reference: number('MNT', value), receivedAt: now - value, ...row });
  for (const [index, { id, name, phone, national }] of people.entries()) {
    const customer = { customerId: id, customerName: name, customerPhone: phone };
    // The devices differ only by IMEI. Sharing brand and model means a model search matches
    // several people, while an IMEI search tells them apart.
    const device = { brand: 'Samsung', model: 'Galaxy A52', serialImei: imeis[index]!, itemIndex: 1 };
    // Each person gets an open and a delivered repair. For index 1 these are MNT-000042 with B-8,
    // and MNT-000052 with FAC-000062 and REP 112. The sale, quote, payment and used device are all
    // numbered 42, so a bare number has to be found in several fields. The payment is tied to the
    // open repair, which lets a search for that repair's number find it as well.
    await db.batch([
      someRow(customers, { id, name, searchName: normaliseSearchName(name), primaryPhone: phone }),
      someRow(customerPhones, {
        id,
        customerId: id,
        phone,
        phoneDigits: phone.slice(1),
        nationalDigits: national,
      }),
      repair(`${id} open`, id, 41 + index, { legacyReference: `B-${7 + index}` }),
      repair(`${id} closed`, id, 51 + index, {
        status: 'delivered',
        invoiceNumber: number('FAC', 61 + index),
        legacyReference: `REP ${index}12`,
      }),
      someRow(caseItems, { id: `${id} open`, caseId: `${id} open`, ...device }),
      someRow(caseItems, { id: `${id} closed`, caseId: `${id} closed`, ...device }),
      someRow(sales, {
        id: `${id} sale`,
        number: number('VTE', 41 + index),
        soldAt: now - 9999,
        ...customer,
      }),
      someRow(quotes, { id: `${id} quote`, number: number('DEV', 41 + index), issuedAt: 1, ...customer }),
      someRow(quoteItems, { id: `${id} quote`, quoteId: `${id} quote`, ...device }),
      someRow(payments, {
        id: `${id} payment`,
        number: number('PAY', 41 + index),
        caseId: `${id} open`,
        customerId: id,
        reference: `CHQ 00${index} 4471`,
        ...paid,
        receivedAt: now - 9999,
      }),
      someRow(usedDevices, {
        id: `${id} device`,
        reference: number('OCC', 41 + index),
        purchasedAt: 1,
        sellerName: name,
        ...device,
      }),
    ]);
  }
  // Names with accents, a plus sign, Arabic vowel marks and Arabic digits, so that a plainly typed
  // search only matches if both sides are normalised.
  await db.batch([
    someRow(parts, {
      id: 'screen',
      name: 'Écran+châssis A52',
      brand: 'Samsung',
      sku: 'ECR-A52',
      barcode: '6130123456789',
      sellPrice: 1,
    }),
    someRow(parts, {
      id: 'battery',
      name: 'بطّارية آيفون ١٣',
      sku: 'P-00012',
      barcode: '2000000000015',
      sellPrice: 1,
    }),
  ]);
  // Years of others, whose numbers contain these digits, too.
  for (let from = 100; from < 5000; from += 700) {
    // Seven batches of 700 cover the values 100 to 4999, and many contain 41, such as 141 or 4100.
    // Their sales, quotes, payments and devices are dated later than those of the people above, so
    // a field that just took the newest matches could miss the wanted row. Even values are
    // delivered repairs and odd ones open, which puts rivals in both lists.
    await db.batch(
      Array.from({ length: 700 }, (_, index) => from + index).flatMap((value) => [
        repair(`x${value}`, 'x', value, value % 2 ? {} : { status: 'delivered' }),
        someRow(sales, { id: `x${value}`, number: number('VTE', value), soldAt: now }),
        someRow(quotes, { id: `x${value}`, number: number('DEV', value), issuedAt: now }),
        someRow(payments, {
          id: `x${value}`,
          number: number('PAY', value),
          customerId: 'x',
          receivedAt: now,
          ...paid,
        }),
        someRow(usedDevices, { id: `x${value}`, reference: number('OCC', value), purchasedAt: now }),
      ]),
    );
  }
}

type Rows = readonly { readonly id: string }[];

/**
 * Sets only the search text and keeps the rest of the list's filter, then loads the rows as the
 * list would. The text stays set in the shared container until the next search replaces it.
 */
function list<Filter extends ListFilter>({ filter, rows }: FilteredList<Filter, { id: string }, unknown>) {
  return (search: string): Promise<Rows> => {
    container.set(filter, (before) => ({ ...before, search }));
    return container.load(rows as LiveProvider<Rows>);
  };
}

/**
 * The keys are the words used in the promises below. scan and picker take the search as an
 * argument with a limit of 20 and 8 rows, so a wanted row ranked behind that many others counts as
 * not found.
 */
const fields = {
  scan: async (search: string): Promise<Rows> =>
    (await container.load(caseMatchesProvider({ search, limit: 20 }))).rows,
  repairs: list(activeCases),
  history: list(closedCases),
  customers: list(customerList),
  picker: async (search: string): Promise<Rows> =>
    (await container.load(customerMatchesProvider({ search, limit: 8 }))).rows,
  sales: list(salesOfDays),
  quotes: list(quoteList),
  payments: list(paymentsOfDays),
  used: list(usedDeviceList),
  parts: list(partList),
  counter: list(galleryList),
};

/**
 * Lists of keys of fields, separated by single spaces because the test splits them there. Each
 * group builds on an earlier one: byPhone names seven fields, byName nine and byDevice four.
 */
const ofRepairs = 'scan repairs history';
const byPhone = `${ofRepairs} customers picker sales quotes`;
const byName = `${byPhone} payments used`;
const byDevice = `${ofRepairs} used`;

// Each row holds the input, the prefix of the wanted id and the fields that must find it. The
// inputs vary in case, accents, apostrophes, word order, spacing, Arabic digits and country
// prefix. Some are only the end of a number, such as 1481 for an IMEI. Others carry a suffix like
// -R1-2 or invisible direction marks, as text copied from a label may. A field left out of a row
// is simply not checked, so this doesn't prove that it finds nothing.
it.each([
  ['zohra', 'fatima', byName],
  ['ahmed', 'fatima', byName],
  ['AÏT AHMED', 'fatima', byName],
  ['aitahmed fatima', 'fatima', byName],
  ['Fatima Zohra', 'fatima', byName],
  ["M'hamed", 'mhamed', byName],
  ['mhamed', 'mhamed', byName],
  ['benali', 'mhamed', byName],
  ['Ben-Ali M’hamed', 'mhamed', byName],
  ['عبدالقادر', 'kader', byName],
  ['عبد القادر', 'kader', byName],
  ['بوضياف عبد', 'kader', byName],
  ['بوضيَاف', 'kader', byName],
  ['0555 12 34 56', 'fatima', byPhone],
  ['+213 555-12-34-56', 'fatima', byPhone],
  ['٠٥٥٥١٢٣٤٥٦', 'fatima', byPhone],
  ['00213555123456', 'fatima', byPhone],
  ['+213 (0)555 12 34 56', 'fatima', byPhone],
  ['123456', 'fatima', byPhone],
  ['06 12 34 56 78', 'mhamed', byPhone],
  ['+33 6 12 34 56 78', 'mhamed', byPhone],
  ['352099001761481', 'fatima', byDevice],
  ['1481', 'fatima', byDevice],
  ['35-693803-564380-9', 'mhamed', byDevice],
  ['64 3809', 'mhamed', byDevice],
  ['490154203237518', 'kader', byDevice],
  ['41', 'fatima', 'scan repairs sales quotes payments used'],
  ['٤١', 'fatima', 'scan repairs sales quotes payments used'],
  ['MNT-41', 'fatima', 'scan repairs payments'],
  ['mnt 000041', 'fatima', 'scan repairs payments'],
  ['MNT-000042-1', 'mhamed', 'scan repairs payments'],
  ['\u2066MNT-000043-R1\u2069', 'kader', 'scan repairs payments'],
  ['MNT-000052-R1-2', 'mhamed', 'scan history'],
  ['FAC-000061', 'fatima', 'scan history'],
  ['fac 62', 'mhamed', 'scan history'],
  ['B-7', 'fatima', 'scan repairs'],
  ['b 8', 'mhamed', 'scan repairs'],
  ['rep-012', 'fatima', 'scan history'],
  ['VTE-000042', 'mhamed', 'sales'],
  ['dev 42', 'mhamed', 'quotes'],
  ['PAY-43', 'kader', 'payments'],
  ['chq 002', 'kader', 'payments'],
  ['OCC 41', 'fatima', 'used'],
  ['galaxy a-52', 'fatima', 'quotes used'],
  ['6 130123 456789', 'screen', 'parts counter'],
  ['٦١٣٠١٢٣٤٥٦٧٨٩', 'screen', 'parts counter'],
  ['ecr a52', 'screen', 'parts counter'],
  ['chassis ecran', 'screen', 'parts counter'],
  ['ecran samsung', 'screen', 'parts counter'],
  ['بطارية ايفون 13', 'battery', 'parts counter'],
  ['p00012', 'battery', 'parts counter'],
])('finds by %s: %s', async (search, about, promised) => {
  // Collected rather than asserted one by one, so a failure names every field that broke its
  // promise.
  const missing: string[] = [];
  for (const field of promised.split(' ') as (keyof typeof fields)[]) {
    const found = await fields[field](search);
    // The wanted row may stand anywhere in the result; its rank and the other rows don't matter
    // here.
    if (!found.some(({ id }) => id.startsWith(about))) missing.push(field);
  }
  expect(missing).toEqual([]);
});

// The numbers follow from fill: 52 is the closed repair of index 1 (51 + 1) and FAC-000063 the
// invoice of index 2 (61 + 2). PAY-000042 is a payment, so it must lead to the repair it was made
// for. The last number exists nowhere and gives undefined.
it.each([
  ['MNT-000041-1', 'fatima open'],
  ['mnt-000052-r1', 'mhamed closed'],
  ['FAC-000063', 'kader closed'],
  ['PAY-000042', 'mhamed open'],
  ['PAY-999999', undefined],
])('opens the repair whose paper says %s: %s', async (scanned, id) => {
  // The cast leaves out plain text, which is not a code to look up. It holds only as long as the
  // table above lists nothing but document numbers.
  const code = readScannedCode(scanned) as Exclude<ScannedCode, { kind: 'text' }>;
  const viewer = container.read(viewerProvider)!;
  const found = await findCaseByCode(container.read(appDatabaseProvider), viewer, code);
  expect(found?.id).toBe(id);
});

it('finds whose payment on account a receipt is for', async () => {
  // Payment 100 is one of the rows without a repair, so only its customer, x, can be the answer.
  // The lower-case prefix must not matter.
  const found = ['pay-000100', 'PAY-999999'].map((scanned) =>
    findPayer(container.read(appDatabaseProvider), container.read(viewerProvider)!, readScannedCode(scanned)),
  );
  expect(await Promise.all(found)).toEqual(['x', undefined]);
});

// Both codes use Arabic digits: the first is OCC-000042, the second the IMEI of the first person,
// grouped as a phone shows it.
it.each([
  ['occ-٠٠٠٠٤٢', 'mhamed device'],
  ['٣٥ ٢٠٩٩٠٠ ١٧٦١٤٨ ١', 'fatima device'],
])('sells the used device with the code %s: %s', async (code, id) => {
  const viewer = container.read(viewerProvider)!;
  expect((await findDeviceByCode(container.read(appDatabaseProvider), viewer, code))?.id).toBe(id);
});
