import { isolate } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { buildQuoteDocument } from '#documents/quotes/quote-document.ts';
import { countedPaper, type PrintSubject } from '#features/printing/data/index.ts';
import { showPrintDialog } from '#features/printing/index.ts';
import { loadQuoteDocument } from '../../data/load-quote-document.ts';
import { quoteDetailProvider } from '../../data/read/quote-detail.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { sendQuote } from '../../data/write/move-quote.ts';
import { isDuplicate, printNumber } from './texts.ts';

/** Offers to print a quote or save it as a PDF. A draft then counts as sent. */
export async function printQuote(container: Container, { id }: Pick<QuoteSummary, 'id'>): Promise<void> {
  const paper = await quotePaper(container, id);
  if (paper) await showPrintDialog(container, paper);
}

/** The paper of a quote as it is now. Undefined if there is no such quote. */
export async function quotePaper(container: Container, id: string): Promise<PrintSubject | undefined> {
  const [quote, detail] = await Promise.all([
    loadQuoteDocument(container, id),
    container.load(quoteDetailProvider(id)),
  ]);
  if (!quote || !detail) return undefined;
  // A revised quote is a new offer, no copy of the one that the customer has.
  const isRevised = detail.revision > 1;
  return countedPaper(container, isRevised ? `${id}-${detail.revision}` : id, {
    type: 'quote',
    title: container.read(screenTextProvider)(printNumber, { number: isolate(detail.number) }),
    duplicateNote: isDuplicate,
    knownPrints: isRevised ? 0 : detail.printCount,
    write: (options) => buildQuoteDocument(quote, options),
    handedOut: () => noteHandedOut(container, id),
  });
}

async function noteHandedOut(container: Container, quoteId: string): Promise<void> {
  try {
    await container.read(syncWriterProvider).transaction(sendQuote, quoteId);
  } catch (error) {
    // The quote is printed, so this failure is only logged.
    noteFailure(container, error);
  }
}
