import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { code, money, nullable, string, timestamp } from '#core/db/column.ts';
import { inBranchesOf, liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { every, sql } from '#core/db/sql.ts';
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
import { type Period, periodBounds } from '#core/time/period.ts';
import { writeZip } from '#core/zip/write-zip.ts';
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

const invoice = {
  number: string(),
  closedAt: nullable(timestamp()),
  repair: string(),
  customer: nullable(string()),
  nif: nullable(string()),
  taxTotal: money(),
  billedTotal: money(),
  paidTotal: money(),
};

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

const invoiceTable: ExportTable<Shaped<typeof invoice>> = {
  name: 'factures',
  columns: [
    { title: number, value: (row) => row.number },
    { title: day, type: 'date', value: (row) => row.closedAt },
    { title: words.repair, value: (row) => row.repair },
    { title: customer, value: (row) => row.customer },
    { title: text('NIF', 'Tax number', 'الرقم الجبائي'), value: (row) => row.nif },
    { title: text('TVA', 'VAT', 'الضريبة'), type: 'money', value: (row) => row.taxTotal },
    { title: text('Total', 'Total', 'المجموع'), type: 'money', value: (row) => row.billedTotal },
    { title: words.paid, type: 'money', value: (row) => row.paidTotal },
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
        WHERE ${every(liveRowsOf(member.tenantId, 'p'), inBranchesOf(member, 'p'))}
          AND p.received_at >= ${start} AND p.received_at < ${end}
          AND p.type <> 'write_off' AND p.method IS NOT 'customer_credit'
        ORDER BY p.received_at, p.number, p.id`,
    payment,
  );
  const issued = await read.all(
    sql`SELECT r.invoice_number AS number, r.closed_at, r.reference AS repair, c.name AS customer, c.nif, r.tax_total,
          r.billed_total, r.paid_total
        FROM ${cases} r LEFT JOIN ${customers} c ON c.id = r.customer_id
        WHERE ${every(liveRowsOf(member.tenantId, 'r'), inBranchesOf(member, 'r'))}
          AND r.invoice_number IS NOT NULL AND r.closed_at >= ${start} AND r.closed_at < ${end}
        ORDER BY r.invoice_number`,
    invoice,
  );
  const sheets = [sheetOf(paymentTable, received, locale), sheetOf(invoiceTable, issued, locale)];
  if (format === 'xlsx') return writeXlsx(sheets, locale);
  return writeZip(sheets.map((sheet) => ({ name: `${sheet.name}.csv`, bytes: writeCsv(sheet, locale) })));
}
