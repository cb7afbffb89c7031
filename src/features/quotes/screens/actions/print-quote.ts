import { noteFailure } from '#core/log/note-failure.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { buildQuoteDocument } from '#documents/quotes/quote-document.ts';
import { showPrintDialog } from '#features/printing/index.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
import { loadQuoteDocument } from '../../data/load-quote-document.ts';
import { quoteDetailProvider } from '../../data/read/quote-detail.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { sendQuote } from '../../data/write/move-quote.ts';

/** Offers a quote on paper or as a PDF. A draft that the customer gets that way is sent. */
export async function printQuote(container: Container, { id }: QuoteSummary): Promise<void> {
  const [quote, detail] = await Promise.all([
    loadQuoteDocument(container, id),
    container.load(quoteDetailProvider(id)),
  ]);
  if (!quote || !detail) return;
  const { printCount } = detail;
  await showPrintDialog(container, {
    type: 'quote',
    isDuplicate: printCount > 0,
    write: (settings) => buildQuoteDocument(quote, { settings, printCount }),
    handedOut: () => noteHandedOut(container, id),
  });
}

async function noteHandedOut(container: Container, quoteId: string): Promise<void> {
  try {
    await container.read(subjectPrintsProvider).add(quoteId, 1);
    await container.read(syncWriterProvider).transaction(sendQuote, quoteId);
  } catch (error) {
    // The customer has it all the same.
    noteFailure(container, error);
  }
  // How often this device has printed it stands in no table that a page could follow.
  container.refresh(quoteDetailProvider(quoteId));
}
