/*
 * Builds the form that corrects a stored quote and keeps its unsaved input. The quote is turned
 * into a draft, `record`, which serves as the form's starting point and as the `before` of each
 * kept correction. Saving sends `before` and the new draft together, then clears the kept copy.
 */
import { useMemo, useState } from 'react';
import { noteFailure } from '#core/log/note-failure.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { confirmDiscard } from '#core/ui/form/confirm-discard.ts';
import type { Draft } from '#core/ui/form/use-draft-form.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import { useTellOfDraft } from '#core/ui/form/use-tell-of-draft.ts';
import { checkQuote } from '../../data/draft/check-quote.ts';
import { draftOfQuote } from '../../data/draft/draft-of-quote.ts';
import type { QuoteCorrection } from '../../data/draft/kept-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import { termsOf } from '../../data/quote-terms.ts';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { changeQuote } from '../../data/write/save-quote.ts';
import { notSaved } from './texts.ts';

/**
 * The form to edit a stored quote. It follows changes by colleagues, and unsaved input is kept during a reload or the
 * lock. `cancel` discards that input.
 */
export function useCorrection(
  quote: QuoteDetail,
  { form: left, isRestored, drafts }: Draft<QuoteCorrection>,
) {
  const container = useContainer();
  const navigator = useNavigator();
  const rules = useWatch(quoteRulesProvider);
  // Memoised because `correction` depends on its identity: a new object on each render would make
  // a new correction each time.
  const record = useMemo(() => draftOfQuote(quote), [quote]);
  const form = useForm(record, {
    left: isRestored ? { before: left.before, values: left.draft } : undefined,
    hasDraft: true,
    check: (draft) => checkQuote(draft, { ...rules, settings: termsOf(quote, rules.settings) }, record),
    async save(draft, { before }) {
      // The kept input is cleared only after the transaction succeeds. If that throws, the input
      // is still there for another try.
      await container.read(syncWriterProvider).transaction(changeQuote, { draft, before }, rules);
      // Failing to delete the kept input does no harm: saving it again would change nothing.
      await clear().catch((error) => noteFailure(container, error));
    },
    done: navigator.pop,
    failed: notSaved,
  });
  const { dirty, values } = form;
  // Undefined once the values equal the record again, so there is nothing left to keep.
  const correction = useMemo(
    () => (dirty ? { before: record, draft: values } : undefined),
    [dirty, record, values],
  );
  const [isTouched, setTouched] = useState(isRestored);
  // Setting state during render is allowed here because the condition turns false at once. The
  // flag never goes back, even when an edit is undone.
  if (dirty && !isTouched) setTouched(true);
  const { clear } = useKeptDraft(drafts, correction, isTouched);

  useTellOfDraft({ restored: isRestored, isUnsaved: dirty, discard });

  async function discard() {
    if (await confirmDiscard(container)) form.discard();
  }

  function cancel() {
    // Leaves without the question that `discard` asks, and without waiting for the deletion.
    void clear();
    navigator.pop();
  }

  return { form, cancel };
}
