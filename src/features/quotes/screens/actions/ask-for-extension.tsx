/*
 * Shows a small dialog that asks for a new validity date and extends the quote to it. The present
 * day and the validity setting give the date proposed, and the present day also bounds what can be
 * picked. Saving runs `extendQuote` in a transaction, and the dialog then closes.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { addDays } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { DateField } from '#core/ui/fields/date-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { validityDaysSetting } from '../../data/expiry.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { extendQuote } from '../../data/write/move-quote.ts';
import * as texts from './texts.ts';

/** Asks until when an expired quote is to be valid, and extends it. */
export function askForExtension(container: Container, quote: QuoteSummary): Promise<unknown> {
  return showModal(container, <ExtendDialog quote={quote} />, { size: 's' });
}

/**
 * The furthest date that can be picked, in days from today: 2 * 365 = 730, without leap days.
 */
const MOST_DAYS = 2 * 365;

function ExtendDialog({ quote: { id: quoteId, number } }: { quote: QuoteSummary }) {
  const t = useText();
  const container = useContainer();
  const today = useWatch(todayProvider);
  const days = useWatch(validityDaysSetting);
  // The proposal counts from today, not from the date on which the quote expired. With a setting
  // of 30 days and 2026-04-01 as today, the field opens on 2026-05-01.
  const form = useForm(
    { validUntil: addDays(today, days) },
    {
      of: `extend-quote ${quoteId}`,
      // `today` goes along, so the write uses the same day as the limits of the date field.
      save: ({ validUntil }) =>
        container.read(syncWriterProvider).transaction(extendQuote, { quoteId, validUntil, today }),
      done: useClose(),
    },
  );
  return (
    <FormDialog
      title={t(texts.extendNumber, { number: isolate(number) })}
      form={form}
      saveLabel={t(texts.extend)}
      closesAtOnce
      testIds={{ save: 'quote-extend-submit' }}
    >
      <DateField
        {...form.field('validUntil')}
        label={t(texts.newValidityDate)}
        min={today}
        max={addDays(today, MOST_DAYS)}
        required
        testId="quote-extend-date"
      />
    </FormDialog>
  );
}
