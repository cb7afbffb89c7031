import type { Container } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import type { OpenedForm } from '#core/ui/form/use-draft-form.ts';
import { customerDetailProvider } from '#features/customers/data/index.ts';
import { emptyQuote, type QuoteDraft } from '../../data/draft/quote-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';

/**
 * The form with which a new quote opens. It continues the saved draft, unless the page was opened for another
 * customer.
 */
export async function openNewQuote(
  container: Container,
  drafts: DraftStore<QuoteDraft>,
  customerId: string | undefined,
): Promise<OpenedForm<QuoteDraft>> {
  const left = await drafts.load();
  if (left && (!customerId || left.customerId === customerId)) return { form: left, isRestored: true };
  const form = emptyQuote(container.read(quoteRulesProvider));
  const customer = customerId && (await container.load(customerDetailProvider(customerId)));
  if (!customer) return { form, isRestored: false };
  const { id, name, primaryPhone } = customer;
  return {
    form: { ...form, customerId: id, customerName: name, customerPhone: primaryPhone ?? '' },
    isRestored: false,
  };
}
