import type { DocumentType } from '#core/codes/printing.ts';
import { readObject } from '#core/data/json.ts';
import { documentKinds } from '../document-kinds.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { currentCycleOf } from './cycles.ts';
import { billedVisits } from './visits.ts';

// Papers that are printed again are marked as second copies. Earlier prints with other content do not count.

/** Since when a document has its present content: 0 for always. Prints from before are no copies of it. */
export function unchangedSince(data: CaseDocumentsData, type: DocumentType): number {
  if (type === 'payment_receipt') return 0;
  const billed = type === 'invoice' ? billedVisits(data).at(-1) : undefined;
  const cycle = billed?.cycle ?? currentCycleOf(data);
  if (billed?.invoiceNumber) return cycle.closedAt ?? cycle.openedAt;
  return cycle.number === 1 ? 0 : cycle.openedAt;
}

const { invoice, payment_receipt: receipt } = documentKinds;

/** The print counts of a repair that was reopened. Only its invoice and payment receipts stay the same papers. */
export function printCountsAfterReopening(printCounts: string): string {
  return withCounts(printCounts, (key) => key === invoice.printKey || key === receipt.printKey);
}

/** The print counts of a repair that was invoiced. Invoices printed before were only pro forma. */
export function printCountsAfterInvoicing(printCounts: string): string {
  return withCounts(printCounts, (key) => key !== invoice.printKey);
}

function withCounts(printCounts: string, isKept: (key: string) => boolean): string {
  return JSON.stringify(
    Object.fromEntries(Object.entries(readObject(printCounts)).filter(([key]) => isKept(key))),
  );
}
