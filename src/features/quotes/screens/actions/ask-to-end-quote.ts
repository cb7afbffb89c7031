/*
 * Asks before a quote is cancelled or deleted, and then runs the matching transaction. Cancelling
 * needs a reason, and passes on the status that the decision was based on. Deleting needs only a
 * yes.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { askReason } from '#core/ui/modal/ask-reason.tsx';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { cancelQuote, deleteQuote } from '../../data/write/move-quote.ts';
import * as texts from './texts.ts';

/**
 * Resolves without a value whether or not the quote was cancelled, so a caller can't tell the two
 * apart.
 */
export async function askToCancelQuote(
  container: Container,
  { id: quoteId, number, status }: QuoteSummary,
): Promise<void> {
  const t = container.read(screenTextProvider);
  const reason = await askReason(container, {
    of: `cancel-quote ${quoteId}`,
    title: t(texts.cancelNumber, { number: isolate(number) }),
    message: t(texts.staysCancelled),
    confirmLabel: t(texts.cancelQuote),
    cancelLabel: t(texts.keep),
    danger: true,
    required: true,
    testIds: {
      field: 'quote-cancel-reason',
      primary: 'quote-cancel-submit',
      cancel: 'quote-cancel-keep',
    },
  });
  // Compared with undefined, not tested for being empty: only a dialog left without an answer
  // stops here.
  if (reason === undefined) return;
  await decidedOn(container, { status }, (seen) =>
    container.read(syncWriterProvider).transaction(cancelQuote, { quoteId, reason, seen }),
  );
}

/** Resolves to true if the quote was deleted. */
export async function askToDeleteQuote(container: Container, { id, number }: QuoteSummary): Promise<boolean> {
  const t = container.read(screenTextProvider);
  const isSure = await confirmDanger(container, {
    title: t(texts.deleteNumber, { number: isolate(number) }),
    message: t(texts.onlyUnprinted),
    cancelLabel: t(texts.keep),
  });
  if (isSure) await container.read(syncWriterProvider).transaction(deleteQuote, id);
  // False if the user kept the quote. If the transaction fails, the promise rejects instead, so
  // true is returned only after the deletion went through.
  return isSure;
}
