import { sumOf } from '#core/data/group-by.ts';
import { money } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { sales } from '#core/db/tables/sales.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { owedForSale } from '#core/money/unpaid-sales.ts';
import { defaultZone } from '#core/time/zone.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import type { CaseDocumentsData } from '#documents/cases/case-documents-data.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { billedVisits, visitsOf } from '#documents/cases/visits.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { readSale } from '#documents/sales/load-sale-receipt.ts';
import { buildSaleReceiptDocument } from '#documents/sales/sale-receipt.ts';
import { readDocument } from '#documents/testing/read-document.ts';
import { sampleShop } from '#documents/testing/sample-papers.ts';
import { misaddedSums } from '../papers/misadded-sums.ts';

/** The text of each numbered invoice down to its total, which must never change. */
export type IssuedInvoices = ReadonlyMap<string, string>;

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

const shop = { shop: sampleShop, zone: defaultZone, now: 0, trackingLink: undefined };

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

async function readRepairs(read: Reader): Promise<CaseDocumentsData[]> {
  const live = sql`SELECT id, tenant_id FROM ${cases} WHERE deleted_at IS NULL ORDER BY id`;
  const repairs = await read.all(live, pick(cases, 'id', 'tenantId'));
  const rows = await Promise.all(repairs.map((repair) => readCaseRows(read, repair, repair.id)));
  // Amounts in dinars are printed without centimes, which would hide small errors. So these documents are in euros.
  return rows.flatMap((row) => (row ? { ...row, ...shop, currency: 'EUR' } : []));
}

function print(data: CaseDocumentsData, type: 'invoice' | 'delivery_note', cycle?: number): string {
  const settings = { ...resolveDocumentPrintSettings({}, type), size: 'a4' } as const;
  return readDocument(buildDocument(data, type, { settings, printCount: 0, cycle }));
}
