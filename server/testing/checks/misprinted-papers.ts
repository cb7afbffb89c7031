import { sumOf } from '#core/data/group-by.ts';
import { money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Currency } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { owedForSale } from '#core/money/unpaid-sales.ts';
import { defaultZone } from '#core/time/zone.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import { type CaseDocumentsData, receiptedPayments } from '#documents/cases/case-documents-data.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { billedVisits, visitsOf } from '#documents/cases/visits.ts';
import type { PrintDocument } from '#documents/document.ts';
import type { DocumentSize } from '#documents/paper-sizes.ts';
import { customerPaymentReceipt } from '#documents/payments/customer-payment-receipt.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { readSale } from '#documents/sales/load-sale-receipt.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { readDocument } from '#documents/testing/read-document.ts';
import { someShop } from '#documents/testing/some-papers.ts';
import { readPaymentAsMade } from '#features/payments/data/payment-as-made.ts';
import { misaddedSums } from '../papers/misadded-sums.ts';

/** The text of each numbered invoice down to its total, which must never change. */
export type IssuedInvoices = ReadonlyMap<string, string>;

/**
 * Invoices and delivery notes that do not add up as they are read: in whole dinars, on a sheet and on a roll. Prices must be whole
 * dinars, too.
 */
export async function misaddedInDinars(read: Reader): Promise<string[]> {
  const repairs = await readRepairs(read, 'DZD');
  return repairs.flatMap((data) =>
    billedVisits(data).flatMap(({ cycle }) =>
      (['a4', '80mm'] as const).flatMap((size) => {
        const said = print(data, 'invoice', cycle.number, size);
        return misaddedSums(said).map((fault) => `${fault}\n${said}`);
      }),
    ),
  );
}

/** Documents whose sums are wrong, or differ from those in the app. */
export async function misprintedPapers(read: Reader): Promise<string[]> {
  const faults = await misprintedReceipts(read);
  for (const data of await readRepairs(read)) {
    const visits = visitsOf(data);
    const papers = billedVisits(data).map(({ cycle }) => print(data, 'invoice', cycle.number));
    const isGoingBack = visits.at(-1)!.devices.length > 0;
    if (isGoingBack) papers.push(print(data, 'delivery_note'));
    for (const said of papers) faults.push(...misaddedSums(said).map((fault) => `${fault}\n${said}`));
    const billed = sumOf(visits, ({ total }) => total);
    if (billed !== data.billedTotal) faults.push(`${data.reference}: ${billed}, not ${data.billedTotal}`);
    const rest = isGoingBack ? /Reste à payer \| (.*)/.exec(papers.at(-1)!)?.[1] : undefined;
    const due = written(Math.max(0, data.balance));
    if (rest && rest !== due) faults.push(`${data.reference}: ${rest}, not ${due}`);
  }
  return faults;
}

/** A receipt must ask for exactly what is still owed for the sale. */
async function misprintedReceipts(read: Reader): Promise<string[]> {
  const faults: string[] = [];
  const sold = await read.all(
    sql`SELECT s.id, s.tenant_id, iif(s.status = 'completed', max(0, ${owedForSale}), 0) AS owed FROM ${sales} s`,
    { ...pick(sales, 'id', 'tenantId'), owed: money() },
  );
  for (const { id, tenantId, owed } of sold) {
    const sale = { ...(await readSale(read, tenantId, id))!, ...shop, currency: 'EUR' } as const;
    const settings = resolveDocumentPrintSettings({}, 'sale_receipt');
    const said = readDocument(buildSaleReceiptDocument(sale, { settings }));
    const due = /RESTE À PAYER.* \| (.*)/.exec(said)?.[1] ?? written(0);
    if (due !== written(owed)) faults.push(`${due}, not ${written(owed)}\n${said}`);
  }
  return faults;
}

const shop = { shop: someShop, zone: defaultZone, now: 0, trackingLink: undefined };

function written(centimes: number): string {
  return withoutMarks(formatMoney(centimes, 'fr', 'EUR')).replace(/[\u00a0\u202f]/g, ' ');
}

/** The numbered invoices, by number. */
export async function readIssuedInvoices(read: Reader): Promise<IssuedInvoices> {
  const issued = new Map<string, string>();
  for (const data of await readRepairs(read)) {
    for (const { cycle, invoiceNumber } of billedVisits(data)) {
      const said = print(data, 'invoice', cycle.number);
      // Only the part down to the total is kept: the customer's details above it can be corrected, and what they owe
      // below it changes.
      const [head, devices, totals] = said.split('\n---\n').slice(1);
      const date = /Livré le.*/.exec(head!)?.[0];
      const total = /^.*?Total( TTC)? \|[^\n]*/s.exec(totals!)?.[0];
      if (invoiceNumber) issued.set(invoiceNumber, [date, devices, total].join('\n'));
    }
  }
  return issued;
}

/** The invoices that would now be printed differently from the first time. */
export function changedInvoices(before: IssuedInvoices, after: IssuedInvoices): string[] {
  return [...before].flatMap(([number, said]) =>
    after.get(number) === said ? [] : `${number} has changed:\n${said}\n→\n${after.get(number)}`,
  );
}

/** The receipts of all payments, by number, without the customer's name. Like invoices, they must never change. */
export async function readReceipts(read: Reader): Promise<ReadonlyMap<string, string>> {
  const receipts = new Map<string, string>();
  const keep = (paper: PrintDocument, of: string) =>
    receipts.set(`${paper.reference} ${of}`, readDocument(paper).replace(/^Client .*$/m, ''));
  for (const data of await readRepairs(read, 'DZD')) {
    const settings = resolveDocumentPrintSettings({}, 'payment_receipt');
    for (const { id } of receiptedPayments(data.payments)) {
      const paper = buildDocument(data, 'payment_receipt', { settings, printCount: 0, paymentId: id });
      keep(paper as PrintDocument, data.reference);
    }
  }
  const onAccount = sql`SELECT id, tenant_id FROM ${payments} WHERE case_id IS NULL AND sale_id IS NULL AND amount > 0`;
  for (const { id, tenantId } of await read.all(onAccount, pick(payments, 'id', 'tenantId'))) {
    const payment = (await readPaymentAsMade(read, { tenantId }, id))!;
    const settings = resolveDocumentPrintSettings({}, 'customer_payment_receipt');
    const data = { ...payment, ...shop, currency: 'DZD', customerPhone: null } as const;
    keep(customerPaymentReceipt(data, { settings, printCount: 0 }), 'on account');
  }
  return receipts;
}

async function readRepairs(read: Reader, currency: Currency = 'EUR'): Promise<CaseDocumentsData[]> {
  const live = sql`SELECT id, tenant_id FROM ${cases} WHERE deleted_at IS NULL ORDER BY id`;
  const repairs = await read.all(live, pick(cases, 'id', 'tenantId'));
  const rows = await Promise.all(repairs.map((repair) => readCaseRows(read, repair, repair.id)));
  // Amounts in dinars are printed without centimes, which would hide small errors. So most of these documents are in euros.
  return rows.flatMap((row) => (row ? { ...row, ...shop, currency } : []));
}

function print(
  data: CaseDocumentsData,
  type: 'invoice' | 'delivery_note',
  cycle?: number,
  size: DocumentSize = 'a4',
): string {
  const settings = { ...resolveDocumentPrintSettings({}, type), size };
  return readDocument(buildDocument(data, type, { settings, printCount: 0, cycle }));
}
