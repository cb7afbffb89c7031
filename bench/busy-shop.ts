/*
 * Fills the database of a shop's server with invented repairs, quotes and customers. The functions
 * that add data hand a callback to `addRows`, which gives out ids and versions while the callback
 * runs, then writes the collected rows table by table and finally stores the highest version for
 * the shop. `touchRows` continues the same count of versions for rows that exist already. Both
 * read the stored version first and write it last in separate calls, so calls for the same
 * database have to run one after another.
 */
import { newId } from '#core/data/new-id.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { integer } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { NewRow, SyncedTable } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { update, upsertAll } from '#core/db/write.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { shopVersions } from '../server/store/server-tables.ts';

/**
 * Customers for one call of `addRows`. At ten rows each, up to 10,000 rows are held in memory
 * before they are written.
 */
const AT_ONCE = 1000;

/** Fills the sample shop with the data of several busy years: ten rows for each customer. */
export async function fillShop(database: Database, customerCount: number): Promise<void> {
  // Taken once, so that the dates of all groups count back from the same moment.
  const now = Date.now();
  for (let first = 0; first < customerCount; first += AT_ONCE) {
    await addRows(database, (add) => {
      for (let index = first; index < Math.min(first + AT_ONCE, customerCount); index++) {
        // Spreads the repairs over 1000 days: customers 0 and 1000 both come today, customer 999
        // came 999 days ago.
        addRepair(add, index, now - (index % 1000) * DAY);
      }
    });
  }
}

/** Adds a repair that was reopened twice, with five devices each time and 200 events. */
export function addLongRepair(database: Database, reference: string): Promise<void> {
  // Far enough back that the three cycles, which begin one, two and three days later, all lie in
  // the past.
  const at = Date.now() - 100 * DAY;
  return addRows(database, (add) => {
    const customerId = add(customers, { name: 'Garage El Amel' });
    const dates = { receivedAt: at, statusChangedAt: at, currency: 'DZD', currentCycle: 3 };
    const caseId = add(cases, {
      reference,
      trackingToken: reference,
      customerId,
      status: 'in_progress',
      ...dates,
    });
    for (const cycle of [1, 2, 3]) {
      const caseCycleId = add(caseCycles, { caseId, number: cycle, openedAt: at + cycle * DAY });
      for (const itemIndex of [1, 2, 3, 4, 5]) {
        const device = { brand: 'Samsung', model: 'Galaxy S23', reportedProblem: 'Écran cassé' };
        // The cycle is part of the code, because the device numbers start again at 1 in each
        // cycle. The third device of the second cycle of `X` gets `X-2-3`.
        const labelCode = `${reference}-${cycle}-${itemIndex}`;
        add(caseItems, { caseId, caseCycleId, cycle, itemIndex, labelCode, ...device });
      }
      // Three cycles with 40 status changes make 120 of the 200 events. The 40 contacts and 40
      // notes below make up the rest.
      for (let event = 0; event < 40; event++) {
        // One millisecond apart, so that the events of a cycle have a definite order in time.
        const occurredAt = at + cycle * DAY + event;
        const move = { fromStatus: 'in_progress', toStatus: 'waiting_parts' };
        add(caseStatusHistory, { caseId, caseCycleId, occurredAt, ...move });
      }
    }
    for (let event = 0; event < 40; event++) {
      const contact = { channel: 'call', outcome: 'no_answer', occurredAt: at + event };
      add(caseContacts, { caseId, customerId, ...contact });
      add(caseNotes, { caseId, body: 'Pièce commandée, le client est prévenu' });
    }
  });
}

/** Adds a very large quote: 20 devices with five lines each. */
export function addLongQuote(database: Database, number: string): Promise<void> {
  return addRows(database, (add) => {
    const validUntil = addDays(dayOf(Date.now()), 15);
    const quoteId = add(quotes, {
      number,
      status: 'sent',
      issuedAt: Date.now(),
      validUntil,
      currency: 'DZD',
    });
    for (let itemIndex = 1; itemIndex <= 20; itemIndex++) {
      const device = { deviceCategoryId: newId(), brand: 'Samsung', reportedProblem: 'Écran cassé' };
      // The lines below need this id, which is known here although nothing has been written yet.
      const quoteItemId = add(quoteItems, { quoteId, itemIndex, ...device });
      for (let lineIndex = 1; lineIndex <= 5; lineIndex++) {
        const line = { kind: 'free', name: `Pièce ${lineIndex}`, unitPrice: 120_000 };
        add(quoteLines, { quoteId, quoteItemId, lineIndex, ...line });
      }
    }
  });
}

/** Adds a customer who has come many times, each time with another device. */
export function addRegular(database: Database, name: string, repairCount: number): Promise<void> {
  return addRows(database, (add) => {
    const customerId = add(customers, { ...named(name), lastVisitAt: Date.now() });
    for (let index = 0; index < repairCount; index++) {
      // Each repair is a day older than the one before, beginning today, so no two share a date.
      const receivedAt = Date.now() - index * DAY;
      // The prefix differs from the `MNT-` of `addRepair`, so a shop can hold both kinds without
      // references that clash.
      const reference = `ATL-${String(index).padStart(6, '0')}`;
      const dates = { receivedAt, statusChangedAt: receivedAt, closedAt: receivedAt, currency: 'DZD' };
      const caseId = add(cases, {
        reference,
        trackingToken: reference,
        customerId,
        status: 'delivered',
        ...dates,
      });
      const device = { itemIndex: 1, brand: 'Samsung', model: 'Galaxy S23', reportedProblem: 'Écran cassé' };
      // No row is added to `caseCycles` for this repair. Its own id serves as the id of the cycle
      // too.
      add(caseItems, { caseId, caseCycleId: caseId, labelCode: `${reference}-1`, ...device });
    }
  });
}

/**
 * Keeps the name and its search form together, so that both come from the same text.
 */
const named = (name: string) => ({ name, searchName: normaliseSearchName(name) });

/**
 * Takes a row and returns its new id at once, before anything is written, so that later rows of
 * the same callback can refer to it.
 */
type AddRow = (table: SyncedTable, values: object) => string;

/** Writes new rows with their versions, so that devices fetch them. */
async function addRows(database: Database, fill: (add: AddRow) => void): Promise<void> {
  // Counted up before each use, so the first row gets the stored version plus one. With 7 stored,
  // three rows get 8, 9 and 10, and 10 is stored in the end.
  let version = await versionOf(database);
  const now = Date.now();
  // A map keeps the order of insertion, so tables are written in the order in which the callback
  // first uses them. Callbacks therefore add a customer before the repairs that refer to it.
  const rows = new Map<SyncedTable, object[]>();
  fill((table, values) => {
    const id = newId();
    const place = { tenantId: sampleShop.id, branchId: sampleShop.branches[0].id, syncVersion: ++version };
    // The callback's values are spread last and win over the fields set here. The list is copied
    // for each row, which grows costly with the number of rows in one call and is a reason to fill
    // in groups.
    rows.set(table, [
      ...(rows.get(table) ?? []),
      { id, ...place, createdAt: now, updatedAt: now, ...values },
    ]);
    return id;
  });
  for (const [table, values] of rows) {
    await database.batch(upsertAll(table, values as NewRow<SyncedTable>[]));
  }
  // Comes after the rows, so a batch that fails leaves the stored version as it was. The next call
  // continues counting from here.
  await database.run(update(shopVersions, { version }, sql`tenant_id = ${sampleShop.id}`));
}

/**
 * Adds the ten rows of one customer: the customer, a phone, a repair, its device, four status
 * changes, a payment and a note. The index makes them recognisable: 42 gives `Client 42`, the
 * digits 550000042 and the reference `MNT-000042`, which is how the searches in the benchmarks
 * find them.
 */
function addRepair(add: AddRow, index: number, at: number): void {
  const digits = String(550_000_000 + index);
  const phone = { phone: `+213${digits}`, phoneDigits: `213${digits}`, nationalDigits: digits };
  const reference = `MNT-${String(index).padStart(6, '0')}`;
  const customerId = add(customers, {
    ...named(`Client ${index}`),
    notes: 'Préfère être appelé le soir',
    lastVisitAt: at,
  });
  add(customerPhones, { customerId, ...phone, isPrimary: true });
  const money = { agreedTotal: 450_000, billedTotal: 450_000, paidTotal: 450_000, currency: 'DZD' };
  const dates = { receivedAt: at, statusChangedAt: at, closedAt: at + DAY };
  const caseId = add(cases, {
    reference,
    customerId,
    status: 'delivered',
    trackingToken: reference,
    ...dates,
    ...money,
  });
  const device = { itemIndex: 1, brand: 'Samsung', model: 'Galaxy S23', reportedProblem: 'Écran cassé' };
  add(caseItems, { caseId, caseCycleId: caseId, labelCode: `${reference}-1`, ...device });
  for (const toStatus of ['pending', 'inspected', 'in_progress', 'delivered']) {
    add(caseStatusHistory, { caseId, caseCycleId: caseId, toStatus, occurredAt: at });
  }
  const payment = { amount: 450_000, currency: 'DZD', method: 'cash', type: 'final', receivedAt: at + DAY };
  add(payments, { number: `PAY-${reference}`, caseId, customerId, ...payment });
  add(caseNotes, { caseId, body: 'Pièce commandée, le client est prévenu' });
}

/** Gives some repairs a new version, as if another device had changed them. */
export function touchRepairs(database: Database, count: number): Promise<void> {
  return touchRows(database, cases, sql`intake_notes = 'changed'`, count);
}

/**
 * Applies a change to up to `count` rows and gives each its own new version. The inner query
 * numbers the rows by id from 1, so with a stored version of 500 and a count of 3 they get 501,
 * 502 and 503. `change` stands before a comma in the statement, so it must hold at least one
 * assignment.
 */
export async function touchRows(
  database: Database,
  table: SyncedTable,
  change: Sql,
  count: number,
): Promise<void> {
  const version = await versionOf(database);
  await database.run(
    sql`UPDATE ${table} SET ${change}, sync_version = ${version} + place
        FROM (SELECT id AS changed, row_number() OVER (ORDER BY id) AS place FROM ${table} LIMIT ${count})
        WHERE id = changed`,
  );
  // Moves on by `count` even if the table has fewer rows. That leaves a gap in the versions, but
  // they still only grow.
  await database.run(update(shopVersions, { version: version + count }, sql`tenant_id = ${sampleShop.id}`));
}

/**
 * The shop must already have its row in `shopVersions`. The `!` checks nothing at run time, so
 * reading `version` fails if no row comes back.
 */
async function versionOf(database: Database): Promise<number> {
  const row = await database.first(
    sql`SELECT version FROM ${shopVersions} WHERE tenant_id = ${sampleShop.id}`,
    { version: integer() },
  );
  return row!.version;
}
