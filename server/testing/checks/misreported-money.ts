/*
 * Compares the revenue and debt reports with amounts calculated straight from the stored repairs
 * and sales, and returns one line for each mismatch. The revenue report is read once: its billed
 * total is checked against SQL, its breakdowns against its own totals. Then each customer whom the
 * debt report lists is checked with a query of their own.
 */
import { sumOf } from '#core/data/group-by.ts';
import { money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { sales } from '#core/db/tables/sales.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { owedForSale, unpaidSale } from '#core/money/unpaid-sales.ts';
import { customPeriod } from '#core/time/period.ts';
import { readDebts } from '#features/reports/data/debts/read-debts.ts';
import { readRevenueReport } from '#features/reports/data/revenue/read-revenue.ts';
import { someReportViewer } from '#features/reports/testing/some-report-viewer.ts';

const period = customPeriod('2000-01-01', '2099-12-31');

const owner = someReportViewer({ now: Date.UTC(2099, 0) });

/** Reports whose amounts differ from those of the repairs and sales. */
export async function misreportedMoney(read: Reader): Promise<string[]> {
  const revenue = await readRevenueReport(read, owner, { period });
  const faults: string[] = [];
  const expect = (what: string, found: number, expected: number) => {
    if (found !== expected) faults.push(`${what}: ${found}, not ${expected}`);
  };
  // A repair that is delivered or returned unrepaired counts with its own billed total, any other
  // only with the bills of its earlier cycles. One that is in progress in cycle 3 adds cycles 1
  // and 2, and one in cycle 1 adds 0.
  const [billed] = await read.all(
    sql`SELECT (SELECT coalesce(sum(iif(status IN ('delivered', 'returned_unrepaired'), billed_total,
            (SELECT coalesce(sum(billed_total), 0) FROM ${caseCycles} y WHERE y.case_id = c.id AND y.number < c.current_cycle))), 0)
          FROM ${cases} c WHERE deleted_at IS NULL)
        + (SELECT coalesce(sum(total), 0) FROM ${sales} WHERE status = 'completed') AS amount`,
    { amount: money() },
  );
  expect('billed', revenue.billed, billed!.amount);
  // The breakdown covers repairs alone, so sales are taken out of the total first.
  expect(
    'by technician',
    sumOf(revenue.byTechnician, ({ amount }) => amount),
    revenue.billed - revenue.sales.billed,
  );
  expect(
    'by category',
    sumOf(revenue.byCategory, ({ amount }) => amount),
    revenue.billed - revenue.sales.billed,
  );
  expect(
    'by method',
    sumOf(revenue.byMethod, ({ amount }) => amount),
    revenue.collected,
  );
  for (const { id, name, debt, inProgress } of await readDebts(read, owner, { period })) {
    const [owed] = await read.all(
      sql`SELECT
            (SELECT coalesce(sum(balance), 0) FROM ${cases} c WHERE customer_id = ${id} AND deleted_at IS NULL AND ${unpaid})
          + (SELECT coalesce(sum(${owedForSale}), 0) FROM ${sales} s WHERE customer_id = ${id} AND ${unpaidSale}) AS amount`,
      { amount: money() },
    );
    // The query sums all that is unpaid in one amount, so the report's two parts are added before
    // they are compared.
    expect(`debt of ${name}`, debt + inProgress, owed!.amount);
  }
  return faults;
}
