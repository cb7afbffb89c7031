/*
 * Checks the permission, then leads either to a blank or restored new quote or to the correction
 * of a stored one. Both paths are split into an outer component that waits for the draft and an
 * inner one that is mounted only once the draft is there. The split is needed because the form
 * hooks take a ready draft and React does not allow them to be called conditionally. Both paths
 * end in `QuoteForm`, each with its own terms and its own way of cancelling.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { type Draft, useDraft } from '#core/ui/form/use-draft-form.ts';
import { Page } from '#core/ui/page/page.tsx';
import { draftOfQuote } from '../../data/draft/draft-of-quote.ts';
import {
  type QuoteCorrection,
  quoteCorrectionStoreProvider,
  quoteDraftStoreProvider,
} from '../../data/draft/kept-draft.ts';
import { emptyQuote, type QuoteDraft } from '../../data/draft/quote-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import { quoteSettingsProvider } from '../../data/quote-settings.ts';
import { termsOf } from '../../data/quote-terms.ts';
import { type QuoteDetail, quoteDetailProvider } from '../../data/read/quote-detail.ts';
import { newQuote } from '../../texts.ts';
import { NoQuote } from '../detail/no-quote.tsx';
import { openNewQuote } from './open-new-quote.ts';
import { QuoteForm } from './quote-form.tsx';
import * as texts from './texts.ts';
import { useCorrection } from './use-correction.ts';
import { useNewQuote } from './use-new-quote.ts';

interface QuoteEditorScreenProps {
  id?: string;
  /** The customer of a new quote, if the page was opened for one. */
  customerId?: string | undefined;
}

/** Writes a new quote or edits an existing one. */
export function QuoteEditorScreen({ id, customerId }: QuoteEditorScreenProps) {
  const t = useText();
  const mayManage = useWatch(currentPermissionsProvider).has('quotes.manage');
  // Neither child is mounted without the permission, so no draft is opened and no quote is read
  // for such a member.
  if (mayManage)
    return id === undefined ? <NewQuote customerId={customerId} /> : <StoredQuote quoteId={id} />;
  return (
    <Page title={t(id === undefined ? newQuote : texts.editQuote)}>
      <AccessDeniedView testId="quote-form-forbidden" />
    </Page>
  );
}

QuoteEditorScreen.reads = () => [deviceCategoriesProvider];

function NewQuote({ customerId }: Pick<QuoteEditorScreenProps, 'customerId'>) {
  const t = useText();
  const container = useContainer();
  // `openNewQuote` chooses the form to open with, and the blank quote is built from the rules at
  // the moment it is asked for, not once at mount.
  const draft = useDraft(
    quoteDraftStoreProvider,
    () => emptyQuote(container.read(quoteRulesProvider)),
    (drafts) => openNewQuote(container, drafts, customerId),
  );
  // The key ties the form's state to one quote id: a draft with another id mounts a fresh form
  // instead of inheriting the input of the previous one.
  if (draft) return <NewQuoteForm key={draft.form.id} draft={draft} />;
  return <Loading title={t(newQuote)} />;
}

function NewQuoteForm({ draft }: { draft: Draft<QuoteDraft> }) {
  const t = useText();
  const navigator = useNavigator();
  const form = useNewQuote(draft);

  /** Leaving with “Cancel” also deletes the kept draft. */
  async function cancel() {
    // A blank form has nothing to lose and closes at once. Otherwise the page closes only if
    // `discard` resolves to something truthy; on false it stays open with the input intact.
    if (form.draft?.isBlank || (await form.draft?.discard())) navigator.pop();
  }

  // A new quote is calculated with the shop's current settings, whereas `Correction` passes them
  // through `termsOf` together with the stored quote.
  const terms = useWatch(quoteSettingsProvider);
  return <QuoteForm title={t(newQuote)} form={form} terms={terms} onCancel={cancel} />;
}

function StoredQuote({ quoteId }: { quoteId: string }) {
  const t = useText();
  const quote = useWatch(quoteDetailProvider(quoteId)).data;
  if (quote) return <StoredQuoteForm quote={quote} />;
  return (
    <Page title={t(texts.editQuote)}>
      <NoQuote quoteId={quoteId} />
    </Page>
  );
}

function StoredQuoteForm({ quote }: { quote: QuoteDetail }) {
  const t = useText();
  // Kept per quote id, so corrections of two quotes do not mix. At the start `before` and `draft`
  // are the same object; `before` stays as the state that the edits are compared with.
  const draft = useDraft(quoteCorrectionStoreProvider(quote.id), () => {
    const before = draftOfQuote(quote);
    return { before, draft: before };
  });
  if (draft) return <Correction quote={quote} draft={draft} />;
  return <Loading title={t(texts.editQuote)} />;
}

function Correction({ quote, draft }: { quote: QuoteDetail; draft: Draft<QuoteCorrection> }) {
  const t = useText();
  const { form, cancel } = useCorrection(quote, draft);
  // `useCorrection` also uses `termsOf` for its check, so the total on screen and the validation
  // follow the same terms. Changing one of them alone would let the two disagree.
  const terms = termsOf(quote, useWatch(quoteSettingsProvider));
  const title = t(texts.editNumber, { number: quote.number });
  return <QuoteForm title={title} form={form} terms={terms} onCancel={cancel} />;
}

function Loading({ title }: { title: string }) {
  return (
    <Page title={title}>
      <Skeleton variant="detail" count={2} padding={0} />
    </Page>
  );
}
