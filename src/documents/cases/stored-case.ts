/*
 * Reads a repair and everything its documents need from the database, and turns the rows into
 * plain values. `readCase` comes first: it checks the tenant and leaves out samples, and
 * `readPayments` takes its result. `readDevices` and `readWork` filter by the case id alone, so
 * that id should come from a case that was found. The shapes are used twice, for the columns of
 * the SELECT and for reading them, which keeps both in step.
 */
import { readObject, readTexts } from '#core/data/json.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { users } from '#core/db/tables/users.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { readCaseMoney } from '#core/money/read-case-money.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import type { DocumentedPayment } from './case-documents-data.ts';

// What the database contains about a repair, as its documents need it.

const caseShape = {
  ...pick(cases, 'id', 'tenantId', 'reference', 'status', 'currentCycle', 'priority', 'currency'),
  ...pick(cases, 'receivedAt', 'promisedAt', 'closedAt', 'intakeNotes', 'createdOffline'),
  ...pick(
    cases,
    'estimatedPrice',
    'extraFees',
    'extraFeeLines',
    'storageFee',
    'discountAmount',
    'discountPercentBp',
  ),
  ...pick(cases, 'billedTotal', 'paidTotal', 'balance', 'invoiceNumber'),
  ...pick(cases, 'taxEnabled', 'pricesIncludeTax', 'trackingToken', 'trackingEnabled', 'printCounts'),
};

/** Returns nothing for a sample repair, which has no real customer to print for. */
export function readCase(read: Reader, tenantId: string, caseId: string) {
  // The LEFT JOIN keeps a repair without a customer, whose name and phone then become empty texts.
  // The two names of staff stay null if no user is found.
  return read.first(
    sql`SELECT ${namesOf(caseShape, 'c')}, COALESCE(cu.name, '') AS customer_name,
          COALESCE(${numberToCall}, '') AS customer_phone,
          (SELECT name FROM ${users} WHERE id = c.received_by) AS received_by_name,
          (SELECT name FROM ${users} WHERE id = c.technician_id) AS technician_name
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE c.id = ${caseId} AND NOT c.is_demo AND ${liveRowsOf(tenantId, 'c')}`,
    {
      ...caseShape,
      customerName: string(),
      customerPhone: string(),
      receivedByName: nullable(string()),
      technicianName: nullable(string()),
    },
  );
}

/**
 * Derived from the query, so a column added to `caseShape` appears here too. The null of a repair
 * that was not found is taken out.
 */
export type StoredCase = NonNullable<Awaited<ReturnType<typeof readCase>>>;

const deviceShape = {
  ...pick(
    caseItems,
    'id',
    'cycle',
    'itemIndex',
    'decision',
    'decisionAt',
    'brand',
    'model',
    'color',
    'serialImei',
  ),
  ...pick(caseItems, 'accessories', 'condition', 'conditionNote', 'checksIntake', 'checksHandover'),
  ...pick(caseItems, 'reportedProblem', 'diagnosis', 'proposedRepair', 'warrantyDays', 'warrantyUntil'),
  ...pick(caseItems, 'laborPrice', 'laborFree', 'extraFees', 'agreedPrice', 'proposedPrice', 'actualPrice'),
  ...pick(caseItems, 'discountAmount', 'reopenedFromItemId'),
  ...pick(caseItems, 'billableAmount', 'taxRateBp', 'taxAmount'),
};

export async function readDevices(read: Reader, caseId: string) {
  // Ordered by visit and then by position, over all cycles and not only the current one.
  const rows = await read.all(
    sql`SELECT ${namesOf(deviceShape, 'i')}, (SELECT name FROM ${deviceCategories} WHERE id = i.device_category_id) AS category
        FROM ${caseItems} i WHERE i.case_id = ${caseId} AND ${notDeleted('i')} ORDER BY i.cycle, i.item_index`,
    { ...deviceShape, category: nullable(string()) },
  );
  // These four columns hold JSON as text. They are spread over the row last, so that the parsed
  // lists and objects replace the texts.
  return rows.map((row) => ({
    ...row,
    accessories: readTexts(row.accessories),
    condition: readTexts(row.condition),
    checksIntake: readObject(row.checksIntake),
    checksHandover: readObject(row.checksHandover),
  }));
}

export type StoredDevice = Awaited<ReturnType<typeof readDevices>>[number];

/** The payments and refunds. Those of other branches are only known as a total, which becomes one entry. */
export async function readPayments(
  read: Reader,
  { tenantId, id, paidTotal, receivedAt }: StoredCase,
): Promise<DocumentedPayment[]> {
  const known = await readCaseMoney(read, tenantId, id);
  // Write-offs are summed apart from real payments, and both have to be taken off the stored total
  // below.
  const { paid, givenUp } = sumsOf(known);
  // With a stored total of 500,000, known payments of 200,000 and 50,000 given up, 250,000 remains
  // for the other branches. The entry has no date of its own and takes the one on which the repair
  // was received.
  const elsewhere = { ...someMoney, receivedAt, amount: paidTotal - paid - givenUp };
  // If nothing is left over, the list stays as it was read. Otherwise the entry goes in front, in
  // keeping with its early date.
  return elsewhere.amount === 0 ? known : [elsewhere, ...known];
}

/**
 * Neutral values for the entry made in `readPayments`, which adds only the date and the amount.
 * Number, method and receiver are unknown here, so they are empty or null.
 */
const someMoney = {
  id: '',
  number: '',
  type: 'partial',
  method: null,
  credited: 0,
  stampDutyAmount: 0,
  isReversed: false,
  reversedPaymentId: null,
  receivedByName: null,
} as const;

/** The cycles of a repair, its parts and the prices that were offered, newest first. */
export async function readWork(read: Reader, caseId: string) {
  // Shared by the three queries below. Its columns carry no alias, so it fits the tables with and
  // without one.
  const ofCase = sql`case_id = ${caseId} AND ${notDeleted()}`;
  const cycleShape = pick(caseCycles, 'number', 'openedAt', 'closedAt', 'billedTotal', 'bill');
  // None of the three reads needs the result of another, so they run together. Parts that were
  // returned are left out, and the id settles the order of parts created at the same moment.
  // Offers descend by version, so the first one found for a device is its newest. Cycles ascend by
  // number.
  const [parts, offers, cycles] = await Promise.all([
    read.all(
      sql`SELECT case_item_id, name, qty, sell_price, warranty_free, state FROM ${caseParts}
          WHERE ${ofCase} AND state <> 'returned' ORDER BY created_at, id`,
      pick(caseParts, 'caseItemId', 'name', 'qty', 'sellPrice', 'warrantyFree', 'state'),
    ),
    read.all(
      sql`SELECT * FROM ${quoteVersions} WHERE ${ofCase} ORDER BY version DESC`,
      pick(quoteVersions, 'caseItemId', 'cycle', 'version', 'amount', 'laborPrice', 'createdAt'),
    ),
    read.all(
      sql`SELECT ${namesOf(cycleShape, 'k')}, (SELECT name FROM ${users} WHERE id = k.opened_by) AS opened_by_name
          FROM ${caseCycles} k WHERE ${ofCase} ORDER BY number`,
      { ...cycleShape, openedByName: nullable(string()) },
    ),
  ]);
  return { parts, offers, cycles };
}

export type StoredWork = Awaited<ReturnType<typeof readWork>>;
