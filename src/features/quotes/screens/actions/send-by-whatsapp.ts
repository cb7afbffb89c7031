/*
 * Writes a message with the number, total and last valid day of a quote, and opens a WhatsApp chat
 * with it. Number, total and date are put into the language of the screen.
 */
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { contact } from '#core/phone/contact.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { formatDay } from '#core/time/format-date.ts';
import { chatNumberOf } from '#features/customers/data/index.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { sendQuote } from '../../data/write/move-quote.ts';
import { hereIsYourQuote } from './texts.ts';

/** Opens a chat with the customer and a message about the quote. A draft then counts as sent. */
export async function sendByWhatsApp(container: Container, quote: QuoteSummary): Promise<void> {
  const { id, number, total, currency, validUntil, customerId, customerName, customerPhone } = quote;
  // A linked customer's chat number wins over the phone on the quote, which counts only when no
  // customer is linked.
  const phone = customerId ? await chatNumberOf(container, customerId) : customerPhone;
  // Without a number no chat opens and the quote is not marked as sent.
  if (!phone) return;
  const t = container.read(screenTextProvider);
  const language = container.read(languageProvider);
  const words = t(hereIsYourQuote, {
    name: customerName ? ` ${customerName}` : '',
    number,
    total: formatMoney(total, language, currency),
    day: formatDay(validUntil, language),
  });
  const isTaken = await contact(container, 'whatsapp', phone, words);
  // Runs after `contact` and only if that reports true, so a chat that was not opened leaves a
  // draft a draft.
  if (isTaken) await container.read(syncWriterProvider).transaction(sendQuote, id, 'whatsapp');
}
