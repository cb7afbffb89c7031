import type { DocumentType } from '#core/codes/printing.ts';
import { readObject } from '#core/data/json.ts';
import { documentKinds } from '../document-kinds.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { currentCycleOf } from './cycles.ts';
import { billedVisits } from './visits.ts';

// A second copy is marked as one. What came out before a paper was what it is now is no copy of it.

/** Since when a document says what it says now. */
export function isSamePaperSince(data: CaseDocumentsData, type: DocumentType): number {
  if (type === 'payment_receipt') return 0;
  const billed = type === 'invoice' ? billedVisits(data).at(-1) : undefined;
  const cycle = billed?.cycle ?? currentCycleOf(data);
  if (billed?.invoiceNumber) return cycle.closedAt ?? cycle.openedAt;
  return cycle.number === 1 ? 0 : cycle.openedAt;
}

const { invoice, payment_receipt: receipt } = documentKinds;

/** The prints of a repair that count on once it was reopened: its invoice and its receipts stay what they were. */
export function countsOnceReopened(printCounts: string): string {
  return withCounts(printCounts, (key) => key === invoice.printKey || key === receipt.printKey);
}

/** The counts once something was handed over that has to be paid: what came out before was a pro forma. */
export function countsOnceInvoiced(printCounts: string): string {
  return withCounts(printCounts, (key) => key !== invoice.printKey);
}

function withCounts(printCounts: string, isKept: (key: string) => boolean): string {
  return JSON.stringify(
    Object.fromEntries(Object.entries(readObject(printCounts)).filter(([key]) => isKept(key))),
  );
}
