import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { code, money, nullable, string, timestamp } from '#core/db/column.ts';
import { rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import type { Member } from '../accounts/member.ts';

const payment = {
  number: string(),
  receivedAt: timestamp(),
  type: code(paymentTypes),
  method: nullable(code(paymentMethods)),
  customer: nullable(string()),
  amount: money(),
  stampDutyAmount: money(),
};

const invoiced = { ...pick(cases, 'id'), customer: nullable(string()), nif: nullable(string()) };

export type ReceivedMoney = Shaped<typeof payment>;

export interface Invoice extends Omit<Shaped<typeof invoiced>, 'id'> {
  readonly number: string;
  readonly closedAt: number;
  readonly repair: string;
  readonly tax: number;
  readonly total: number;
  /** What was paid by the end of the period. Later payments must not change a file that the accountant already has. */
  readonly paid: number;
}

/** The money received and the invoices of a period. For past days the file is always the same, whenever it is made. */
export async function readAccounts(read: Reader, member: Member, period: Period) {
  const { start, end } = periodBounds(period);
  // Spent credit was counted when it was paid in, and written-off debts were never paid.
  const received = await read.all(
    sql`SELECT p.number, p.received_at, p.type, p.method, c.name AS customer, p.amount, p.stamp_duty_amount
        FROM ${payments} p LEFT JOIN ${cases} r ON r.id = p.case_id
        LEFT JOIN ${customers} c ON c.id = coalesce(p.customer_id, r.customer_id)
        WHERE ${rowsInReach(member, 'p')}
          AND p.received_at >= ${start} AND p.received_at < ${end}
          AND p.type <> 'write_off' AND p.method IS NOT 'customer_credit'
        ORDER BY p.received_at, p.number, p.id`,
    payment,
  );
  return { received, invoices: await listInvoices(read, member, period) };
}

/** Each visit of a repair that cost something has its own invoice, dated on the day when the visit ended. */
async function listInvoices(read: Reader, member: Member, period: Period): Promise<Invoice[]> {
  const { start, end } = periodBounds(period);
  const isIn = (at: number | null): at is number => at !== null && at >= start && at < end;
  const repairs = await read.all(
    sql`SELECT r.id, c.name AS customer, c.nif FROM ${cases} r LEFT JOIN ${customers} c ON c.id = r.customer_id
        WHERE ${rowsInReach(member, 'r')} AND r.invoice_number IS NOT NULL
          AND (r.closed_at >= ${start} AND r.closed_at < ${end} OR EXISTS (
            SELECT 1 FROM ${caseCycles} WHERE case_id = r.id AND closed_at >= ${start} AND closed_at < ${end}))`,
    invoiced,
  );
  const invoices: Invoice[] = [];
  for (const { id, ...customer } of repairs) {
    const repair = await readCaseRows(read, member, id);
    if (!repair) continue;
    const payments = repair.payments.filter(({ receivedAt }) => receivedAt < end);
    for (const { cycle, invoiceNumber, devices, total, money } of billedVisits({ ...repair, payments })) {
      if (invoiceNumber === null || !isIn(cycle.closedAt)) continue;
      invoices.push({
        ...customer,
        total,
        number: invoiceNumber,
        closedAt: cycle.closedAt,
        repair: referenceIn(cycle, repair),
        tax: sumOf(devices, ({ taxAmount }) => taxAmount),
        paid: sumsOf(money).paid,
      });
    }
  }
  return invoices.sort((a, b) => (a.number < b.number ? -1 : 1));
}
