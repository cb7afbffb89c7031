/*
 * Connects the draft of a new quote to its checks, its saving and the page shown afterwards. The
 * rules are watched, and the same ones serve the check and the write.
 */
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { type Draft, useDraftForm } from '#core/ui/form/use-draft-form.ts';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { checkQuote } from '../../data/draft/check-quote.ts';
import { type QuoteDraft, withDefaultCategory } from '../../data/draft/quote-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import { createQuote } from '../../data/write/save-quote.ts';
import { quotePath } from '../../paths.ts';
import { notSaved } from './texts.ts';

/** The form for a new quote. After saving, it opens the quote's page. */
export function useNewQuote(draft: Draft<QuoteDraft>): FormOf<QuoteDraft> {
  const container = useContainer();
  const navigator = useNavigator();
  const rules = useWatch(quoteRulesProvider);
  // On a new device, the shop's categories may arrive after the form has opened.
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  // Derived again on each render from the opened draft, so categories that come in late still
  // reach the form. Until then the list is empty.
  const opened = { ...draft, form: withDefaultCategory(draft.form, categories) };
  return useDraftForm(opened, {
    check: (quote) => checkQuote(quote, rules),
    save: (quote) => container.read(syncWriterProvider).transaction(createQuote, quote, rules),
    // Replaces the editor in the history, so going back from the saved quote does not return to
    // the form that created it.
    done: (id) => navigator.replace(quotePath(id)),
    failed: notSaved,
  });
}
