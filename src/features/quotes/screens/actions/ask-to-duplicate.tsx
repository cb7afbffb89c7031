/*
 * Asks whether a copy of a quote should keep its prices, creates the copy and goes to its page.
 * The dialog does the writing and closes with an id; the function that opened it waits for that id
 * and navigates. The choice about prices is offered only to members who may set prices.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { duplicate } from '#core/l10n/messages.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import type { QuoteSummary } from '../../data/read/quote-summary.ts';
import { duplicateQuote } from '../../data/write/duplicate-quote.ts';
import { quotePath } from '../../paths.ts';
import * as texts from './texts.ts';

/** Copies a quote as a new draft, and opens it. */
export async function askToDuplicate(container: Container, quote: QuoteSummary): Promise<void> {
  const id = await showModal<string>(container, <DuplicateDialog quote={quote} />, { size: 's' });
  // Without an id there is no copy to open, and the user stays where they are. `void` means that
  // the function doesn't wait for the navigation.
  if (id) void container.read(navigatorProvider).push(quotePath(id));
}

function DuplicateDialog({ quote: { id: quoteId, number } }: { quote: QuoteSummary }) {
  const t = useText();
  const container = useContainer();
  // Without this permission the checkbox is not drawn, so `keepsPrices` stays at false, its first
  // value.
  const maySetPrices = useWatch(currentPermissionsProvider).has('cases.set_price');
  const form = useForm(
    { keepsPrices: false },
    {
      of: `duplicate-quote ${quoteId}`,
      // `id` comes from the form and `quoteId` names the quote to copy, so the two must not be
      // mixed up. The rules are read at the time of saving, not when the dialog opens.
      save: ({ keepsPrices }, { id }) =>
        container
          .read(syncWriterProvider)
          .transaction(duplicateQuote, { id, quoteId, keepsPrices }, container.read(quoteRulesProvider)),
      done: useClose<string>(),
    },
  );
  return (
    <FormDialog
      title={t(texts.duplicateNumber, { number: isolate(number) })}
      form={form}
      saveLabel={t(duplicate)}
      closesAtOnce
      testIds={{ save: 'quote-duplicate-submit' }}
    >
      <p>{t(texts.whatACopyIs)}</p>
      {maySetPrices && (
        <Checkbox
          {...form.box('keepsPrices')}
          label={t(texts.keepPrices)}
          testId="quote-duplicate-keep-prices"
        />
      )}
    </FormDialog>
  );
}
