/*
 * Turns the money received and the invoices of a period into one file, held whole in memory as
 * bytes. Two column tables say how a row becomes cells, readAccounts supplies the rows of both,
 * and sheetOf joins table and rows for a language and time zone. writeAccounts ties these
 * together, and only its last step depends on the format.
 */
import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import type { Reader } from '#core/db/database.ts';
import type { ExportFormat } from '#core/export/export-format.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { type SheetLocale, sheetOf } from '#core/export/sheet.ts';
import { writeCsv } from '#core/export/write-csv.ts';
import { writeXlsx } from '#core/export/write-xlsx.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import type { Period } from '#core/time/period.ts';
import { writeZip } from '#core/zip/write-zip.ts';
import { deliveredOn } from '#documents/texts.ts';
import type { Member } from '../accounts/member.ts';
import { type Invoice, type ReceivedMoney, readAccounts } from './read-accounts.ts';

const number = text('Numéro', 'Number', 'الرقم');
const day = words.date;
const customer = words.customer;

/**
 * The order of the columns is the order of the cells in a line, and the name reaches the outside
 * too: in a ZIP this sheet is called paiements.csv.
 */
const paymentTable: ExportTable<ReceivedMoney> = {
  name: 'paiements',
  columns: [
    { title: number, value: (row) => row.number },
    { title: day, type: 'datetime', value: (row) => row.receivedAt },
    { title: words.type, value: (row, t) => t(paymentTypes.labels[row.type]) },
    {
      title: text('Moyen', 'Method', 'طريقة الدفع'),
      // A payment may have no method. The check comes first, so that no label is looked up for an
      // empty one.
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
    { title: day, type: 'date', value: (row) => row.issuedAt },
    { title: deliveredOn, type: 'date', value: (row) => row.closedAt },
    { title: words.repair, value: (row) => row.repair },
    { title: customer, value: (row) => row.customer },
    { title: text('NIF', 'Tax number', 'الرقم الجبائي'), value: (row) => row.nif },
    { title: text('TVA', 'VAT', 'الضريبة'), type: 'money', value: (row) => row.tax },
    { title: text('Total', 'Total', 'المجموع'), type: 'money', value: (row) => row.total },
    { title: words.paid, type: 'money', value: (row) => row.paid },
  ],
};

/**
 * The accountant's file for a period: the money received, and the invoices. An Excel file with two sheets, or a ZIP
 * with two CSV files.
 */
export async function writeAccounts(
  read: Reader,
  member: Member,
  period: Period,
  format: ExportFormat,
  locale: SheetLocale,
): Promise<Uint8Array<ArrayBuffer>> {
  // Both lists come from a single call, so the two sheets cover the same period for the same
  // member.
  const { received, invoices } = await readAccounts(read, member, period);
  const sheets = [sheetOf(paymentTable, received, locale), sheetOf(invoiceTable, invoices, locale)];
  if (format === 'xlsx') return writeXlsx(sheets, locale);
  // Each sheet becomes a CSV file of its own, since CSV has no notion of several sheets.
  return writeZip(sheets.map((sheet) => ({ name: `${sheet.name}.csv`, bytes: writeCsv(sheet, locale) })));
}
