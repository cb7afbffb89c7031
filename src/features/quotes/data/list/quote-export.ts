/*
 * Describes the columns of the file into which a list of quotes is exported. Each column reads its
 * value from the quote's summary, and the titles are given in several languages. The day passed in
 * decides the status: a sent quote valid until 2026-04-29 is exported as expired on 2026-04-30,
 * whatever its row says.
 */
import { quoteStatuses } from '#core/codes/sales.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { type Day, startOfDay } from '#core/time/day.ts';
import { shownQuoteStatus } from '../expiry.ts';
import type { QuoteSummary } from '../read/quote-summary.ts';
import { quotedDevices } from '../read/quoted-devices.ts';

/** The listed quotes in a file, as they stand today. */
export const quoteExport = (today: Day): ExportTable<QuoteSummary> => ({
  name: 'devis',
  columns: [
    { title: text('N°', 'No.', 'الرقم'), value: (quote) => quote.number },
    { title: words.date, type: 'date', value: (quote) => quote.issuedAt },
    { title: words.customer, value: (quote) => quote.customerName },
    { title: words.phone, value: (quote) => quote.customerPhone },
    { title: words.devices, value: quotedDevices },
    { title: text('Total', 'Total', 'المجموع'), type: 'money', value: (quote) => quote.total },
    { title: words.status, value: (quote, t) => t(quoteStatuses.labels[shownQuoteStatus(quote, today)]) },
    {
      title: text("Valable jusqu'au", 'Valid until', 'صالح حتى'),
      type: 'date',
      // `validUntil` is a calendar day, unlike `issuedAt`, so it is turned into the moment at
      // which that day starts.
      value: (quote) => startOfDay(quote.validUntil),
    },
    { title: text('Créé par', 'Created by', 'أنشأه'), value: (quote) => quote.createdByName },
  ],
});
