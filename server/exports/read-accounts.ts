import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { code, money, nullable, string, timestamp } from '#core/db/column.ts';
import { inBranchesOf, rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { stoodAt } from '#core/money/payment-shares.ts';
import { readCaseMoney } from '#core/money/read-case-money.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { billedVisits } from '#documents/cases/visits.ts';
import type { Member } from '../accounts/member.ts';
import { bookings } from '../store/server-tables.ts';
import { bookedTimes, isBookedHere } from './bookings.ts';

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
  /** When it got its number: after the hand-over, if that happened without a connection. */
  readonly issuedAt: number;
  readonly closedAt: number;
  readonly repair: string;
  readonly tax: number;
  readonly total: number;
  /** What was paid by the end of the period. Later payments must not change a file that the accountant already has. */
  readonly paid: number;
}

/**
 * The money received and the invoices of a period. For past days the file is always the same, whenever it is made: what a
 * device tells of later stands in the file of that later day, with its own date.
 */
export async function readAccounts(read: Reader, member: Member, period: Period) {
  const { start, end } = periodBounds(period);
  // Spent credit was counted when it was paid in, and written-off debts were never paid.
  const list = (condition: Sql) =>
    read.all(
      sql`SELECT p.number, p.received_at, p.type, p.method, c.name AS customer, p.amount, p.stamp_duty_amount
          FROM ${payments} p LEFT JOIN ${cases} r ON r.id = p.case_id
          LEFT JOIN ${customers} c ON c.id = coalesce(p.customer_id, r.customer_id)
          LEFT JOIN ${bookings} b ON b.row_id = p.id
          WHERE ${every(sql`p.tenant_id = ${member.tenantId}`, inBranchesOf(member, 'p'), condition)}
            AND p.type <> 'write_off' AND p.method IS NOT 'customer_credit'
          ORDER BY p.received_at, p.number, p.id`,
      payment,
    );
  const bookedAt = sql`coalesce(b.booked_at, p.received_at)`;
  const booked = await list(sql`${bookedAt} >= ${start} AND ${bookedAt} < ${end} AND ${stoodAt(end, 'p')}`);
  // They stand in an earlier file, so this one takes them back.
  const takenBack = await list(
    sql`${bookedAt} < ${start} AND ${isBookedHere(bookedAt)} AND p.deleted_at >= ${start} AND p.deleted_at < ${end}`,
  );
  const received = [
    ...booked,
    ...takenBack.map((paid) => ({
      ...paid,
      type: 'reversal' as const,
      amount: -paid.amount,
      stampDutyAmount: -paid.stampDutyAmount,
    })),
  ];
  return { received, invoices: await listInvoices(read, member, period) };
}

/** Each visit of a repair that cost something has its own invoice. */
async function listInvoices(read: Reader, member: Member, period: Period): Promise<Invoice[]> {
  const { start, end } = periodBounds(period);
  const repairs = await read.all(
    sql`SELECT r.id, c.name AS customer, c.nif FROM ${cases} r LEFT JOIN ${customers} c ON c.id = r.customer_id
        WHERE ${rowsInReach(member, 'r')} AND r.invoice_number IS NOT NULL
          AND (r.closed_at BETWEEN ${start} AND ${end - 1} OR EXISTS (
            SELECT 1 FROM ${caseCycles} k LEFT JOIN ${bookings} b ON b.row_id = k.id
            WHERE k.case_id = r.id AND coalesce(b.booked_at, k.closed_at) BETWEEN ${start} AND ${end - 1}))`,
    invoiced,
  );
  const invoices: Invoice[] = [];
  for (const { id, ...customer } of repairs) {
    const repair = await readCaseRows(read, member, id);
    if (!repair) continue;
    const booked = await bookedTimes(read, id);
    const standing = await readCaseMoney(read, member.tenantId, id, end);
    const payments = standing.filter((paid) => (booked.get(paid.id) ?? paid.receivedAt) < end);
    for (const { cycle, invoiceNumber, devices, total, money } of billedVisits({ ...repair, payments })) {
      if (invoiceNumber === null || cycle.closedAt === null) continue;
      const issuedAt = booked.get(cycle.number) ?? cycle.closedAt;
      if (issuedAt < start || issuedAt >= end) continue;
      invoices.push({
        ...(cycle.invoicedTo ? { customer: cycle.invoicedTo.name, nif: cycle.invoicedTo.nif } : customer),
        total,
        number: invoiceNumber,
        issuedAt,
        closedAt: cycle.closedAt,
        repair: referenceIn(cycle, repair),
        tax: sumOf(devices, ({ taxAmount }) => taxAmount),
        paid: sumsOf(money).paid,
      });
    }
  }
  return invoices.sort((a, b) => (a.number < b.number ? -1 : 1));
}
