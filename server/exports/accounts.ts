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
import type { ExportFormat } from '#core/export/export-format.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { type SheetLocale, sheetOf } from '#core/export/sheet.ts';
import { writeCsv } from '#core/export/write-csv.ts';
import { writeXlsx } from '#core/export/write-xlsx.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { writeZip } from '#core/zip/write-zip.ts';
import { referenceIn } from '#documents/cases/cycles.ts';
import { readCaseRows } from '#documents/cases/load-case-documents.ts';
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

interface Invoice extends Omit<Shaped<typeof invoiced>, 'id'> {
  readonly number: string;
  readonly closedAt: number;
  readonly repair: string;
  readonly tax: number;
  readonly total: number;
  /** By the end of the period: what comes later changes nothing of the file that the accountant has. */
  readonly paid: number;
}

const number = text('Numéro', 'Number', 'الرقم');
const day = words.date;
const customer = words.customer;

const paymentTable: ExportTable<Shaped<typeof payment>> = {
  name: 'paiements',
  columns: [
    { title: number, value: (row) => row.number },
    { title: day, type: 'datetime', value: (row) => row.receivedAt },
    { title: words.type, value: (row, t) => t(paymentTypes.labels[row.type]) },
    {
      title: text('Moyen', 'Method', 'طريقة الدفع'),
      value: (row, t) => row.method && t(paymentMethods.labels[row.method]),
    },
    { title: customer, value: (row) => row.customer },
    { title: words.amount, type: 'money', value: (row) => row.amount },
    {
      title: text('Droit de timbre', 'Stamp duty', 'حق الطابع'),
      type: 'money',
      value: (row) => row.stampDutyAmount,
    },
  ],
};

const invoiceTable: ExportTable<Invoice> = {
  name: 'factures',
  columns: [
    { title: number, value: (row) => row.number },
    { title: day, type: 'date', value: (row) => row.closedAt },
    { title: words.repair, value: (row) => row.repair },
    { title: customer, value: (row) => row.customer },
    { title: text('NIF', 'Tax number', 'الرقم الجبائي'), value: (row) => row.nif },
    { title: text('TVA', 'VAT', 'الضريبة'), type: 'money', value: (row) => row.tax },
    { title: text('Total', 'Total', 'المجموع'), type: 'money', value: (row) => row.total },
    { title: words.paid, type: 'money', value: (row) => row.paid },
  ],
};

/** What an accountant gets of a period: the money that came in, and the invoices. Two sheets, or a ZIP with two texts. */
export async function writeAccounts(
  read: Reader,
  member: Member,
  period: Period,
  format: ExportFormat,
  locale: SheetLocale,
): Promise<Uint8Array<ArrayBuffer>> {
  const { start, end } = periodBounds(period);
  // Credit that a customer uses up came in before, and what is written off never does.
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
  const issued = await listInvoices(read, member, period);
  const sheets = [sheetOf(paymentTable, received, locale), sheetOf(invoiceTable, issued, locale)];
  if (format === 'xlsx') return writeXlsx(sheets, locale);
  return writeZip(sheets.map((sheet) => ({ name: `${sheet.name}.csv`, bytes: writeCsv(sheet, locale) })));
}

/** Each visit of a repair that cost something has an invoice of its own, on the day on which it was over. */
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
