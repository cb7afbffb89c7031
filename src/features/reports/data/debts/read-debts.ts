/*
 * Works out what each customer owes for ended repairs and for sales, and how old the debt is.
 * Unpaid cycles and sales are brought to one shape, grouped by customer and summed by sumUp, and
 * customer rows are then read for those who owe enough. A null closedAt marks a repair that is not
 * over: its amount goes to inProgress and stays out of the debt.
 */
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { money, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { every, namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { sales } from '#core/db/tables/sales.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { owedForSale, unpaidSale } from '#core/money/unpaid-sales.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import { DAY } from '#core/time/durations.ts';
import { countsFor } from '../counts-for.ts';
import { endOfCycle, outcomeOfCycle } from '../current-cycle.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';
import { countedSales } from '../sales-made.ts';

const fields = pick(customers, 'id', 'name', 'tags', 'paysLate', 'creditCache', 'lastPaymentAt');

const customer = { ...fields, phone: nullable(string()) };

interface Owed {
  readonly debt: number;
  /** The debt by its age since delivery: up to 30 days, up to 60, and more. */
  readonly byAge: readonly number[];
  readonly oldestDays: number;
  /** The unpaid amount of repairs that are still in the shop. */
  readonly inProgress: number;
}

export type Debtor = Shaped<typeof customer> & Owed;

/** The customers who owe money for delivered repairs and for sales, the largest debt first. */
export async function readDebts(
  read: Reader,
  viewer: ReportViewer,
  { branchId, tag, minAmount = 0 }: ReportFilters,
): Promise<Debtor[]> {
  const visits = await listUnpaidVisits(
    read,
    every(countsFor(viewer), branchId && sql`c.branch_id = ${branchId}`),
  );
  const bought = await listUnpaidSales(
    read,
    every(countedSales(viewer), branchId && sql`s.branch_id = ${branchId}`),
  );
  // The minimum is at least 1, so a customer who only owes for repairs in progress is dropped even
  // when no minAmount is given.
  const owed = new Map(
    [...groupBy([...visits, ...bought], ({ customerId }) => customerId)]
      .map(([id, own]) => [id, sumUp(own, viewer.now)] as const)
      .filter(([, { debt }]) => debt >= Math.max(1, minAmount)),
  );
  // The ids travel as one JSON value, so the query keeps a single parameter for them however many
  // customers there are.
  const ids = JSON.stringify([...owed.keys()]);
  const debtors = await read.all(
    sql`SELECT ${namesOf(fields, 'cu')}, ${numberToCall} AS phone FROM ${customers} cu
        WHERE ${liveRowsOf(viewer.tenantId, 'cu')} AND cu.id IN (SELECT value FROM json_each(${ids}))
        ORDER BY cu.name`,
    customer,
  );
  // The ids came from the keys of owed, so the lookup finds an entry for each row. The sort is
  // stable and keeps customers with equal debts in the name order of the query.
  return debtors
    .filter(({ tags }) => tag === undefined || readTexts(tags).includes(tag))
    .map((debtor) => ({ ...debtor, ...owed.get(debtor.id)! }))
    .sort((a, b) => b.debt - a.debt);
}

/**
 * Both tables have a billedTotal: the plain name is that of one cycle, and repairBilled is that of
 * the whole repair.
 */
const visit = {
  ...pick(cases, 'customerId', 'paidTotal', 'currentCycle'),
  ...pick(caseCycles, 'caseId', 'number', 'closedAt', 'outcome', 'billedTotal'),
  repairBilled: cases.columns.billedTotal,
};

interface Unpaid extends Pick<Shaped<typeof visit>, 'customerId' | 'closedAt'> {
  readonly unpaid: number;
}

/** The unpaid cycles of repairs. Payments for a repair settle its oldest cycle first. */
async function listUnpaidVisits(read: Reader, where: Sql): Promise<Unpaid[]> {
  // The order by y.number matters, since payments are spent on the cycles in the order of these
  // rows.
  const visits = await read.all(
    sql`SELECT c.customer_id, c.paid_total, c.current_cycle, c.billed_total AS repair_billed,
          y.case_id, y.number, ${endOfCycle} AS closed_at, ${outcomeOfCycle} AS outcome, y.billed_total
        FROM ${cases} c JOIN ${caseCycles} y ON y.case_id = c.id AND ${notDeleted('y')}
        WHERE ${every(where, unpaid)} ORDER BY c.received_at, c.id, y.number`,
    visit,
  );
  return [...groupBy(visits, ({ caseId }) => caseId).values()].flatMap((ofRepair) => {
    // The amount of the current cycle is what remains of the repair's total after the other
    // cycles. A total of 10,000 with 10,500 billed before gives -500, which is a discount.
    const before = sumOf(
      ofRepair.filter(({ number, currentCycle }) => number !== currentCycle),
      ({ billedTotal }) => billedTotal,
    );
    const billed = ofRepair.map((one) =>
      one.number === one.currentCycle ? one.repairBilled - before : one.billedTotal,
    );
    // A discount that was given in a later cycle reduces the debt.
    const takenOff = -sumOf(billed.filter((amount) => amount < 0));
    // With nothing paid and 500 taken off, 500 is covered from the start, and a first cycle of
    // 10,500 leaves 10,000 unpaid.
    let covered = ofRepair[0]!.paidTotal + takenOff;
    return ofRepair.map((one, index) => {
      // For a cancelled repair nothing is due. A debt can only come from a cheque that bounced after a refund.
      const due = one.outcome === 'cancelled' ? 0 : Math.max(0, billed[index]!);
      // With 5,000 covered, a cycle of 4,000 leaves 0 unpaid and 1,000 to pass on, and a next one
      // of 6,000 leaves 5,000 unpaid. This has to be worked out before covered is reduced.
      const unpaid = Math.max(0, due - covered);
      covered = Math.max(0, covered - due);
      return { ...one, unpaid };
    });
  });
}

/** Unpaid sales. Their age counts from the day of the sale. */
async function listUnpaidSales(read: Reader, where: Sql): Promise<Unpaid[]> {
  // The day of the sale is read as closed_at, so sales fit the same shape as cycles and are never
  // taken for work in progress.
  const sold = await read.all(
    sql`SELECT s.customer_id, s.sold_at AS closed_at, ${owedForSale} AS unpaid FROM ${sales} s
        WHERE ${every(where, unpaidSale)}`,
    { customerId: uuid(), closedAt: timestamp(), unpaid: money() },
  );
  return sold;
}

/**
 * The last day of the first and of the second age. The third age has no end.
 */
const limits = [30, 60];

function sumUp(all: readonly Unpaid[], now: number): Owed {
  // Settled cycles are left out first, otherwise an old visit that was paid would raise
  // oldestDays.
  const unpaidOnes = all.filter((one) => one.unpaid > 0);
  // Full days are counted, and an end that lies after now counts as 0 days.
  const debts = unpaidOnes.flatMap(({ closedAt, unpaid }) =>
    closedAt === null ? [] : { days: Math.max(0, Math.floor((now - closedAt) / DAY)), unpaid },
  );
  // The place is the number of limits passed: 30 days gives 0, 31 and 60 give 1, and 61 gives 2.
  const places = debts.map(({ days }) => limits.filter((limit) => days > limit).length);
  return {
    debt: sumOf(debts, ({ unpaid }) => unpaid),
    byAge: [0, 1, 2].map((place) =>
      sumOf(
        debts.filter((_, index) => places[index] === place),
        ({ unpaid }) => unpaid,
      ),
    ),
    oldestDays: Math.max(0, ...debts.map(({ days }) => days)),
    inProgress: sumOf(
      unpaidOnes.filter(({ closedAt }) => closedAt === null),
      ({ unpaid }) => unpaid,
    ),
  };
}
