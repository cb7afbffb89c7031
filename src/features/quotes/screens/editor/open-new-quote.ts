/*
 * Decides what a new quote starts from: the saved draft, a blank quote, or a blank quote with the
 * customer filled in. The draft is loaded first, because it takes precedence whenever it fits the
 * requested customer. A restored draft is brought to present prices before it is returned.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Container } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import type { OpenedForm } from '#core/ui/form/use-draft-form.ts';
import { customerDetailProvider, primaryPhoneOf } from '#features/customers/data/index.ts';
import { atPresentPrices } from '../../data/draft/present-prices.ts';
import { emptyQuote, type QuoteDraft } from '../../data/draft/quote-draft.ts';
import { quoteRulesProvider } from '../../data/quote-rules.ts';
import { pricesHaveChanged } from './texts.ts';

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
  // Without a `customerId`, a draft for whichever customer is continued. With one, the ids must be
  // equal: a draft for customer A, or for none, is passed over when the page opens for B.
  if (left && (!customerId || left.customerId === customerId)) {
    const tenantId = container.read(shopIdProvider);
    const { pricesIncludeTax } = container.read(quoteRulesProvider).settings;
    const read = container.read(appDatabaseProvider);
    const form = tenantId ? await atPresentPrices(read, left, { tenantId, pricesIncludeTax }) : left;
    // The comparison is by identity, so `news` stays undefined when the very same object comes
    // back, as it does when no shop id is known.
    return { form, isRestored: true, news: form === left ? undefined : pricesHaveChanged };
  }
  const form = emptyQuote(container.read(quoteRulesProvider));
  const customer = customerId && (await container.load(customerDetailProvider(customerId)));
  // No customer was asked for, or none was found: the quote opens blank.
  if (!customer) return { form, isRestored: false };
  const { id, name } = customer;
  const customerPhone = primaryPhoneOf(customer)?.phone ?? '';
  return {
    form: { ...form, customerId: id, customerName: name, customerPhone },
    isRestored: false,
  };
}
