import { mergeChanges } from '#core/data/merge-changes.ts';
import { sameValue } from '#core/data/same-value.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { Text } from '#core/l10n/text.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { readNumberToCall } from '#core/shop/number-to-call.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { type ProblemText, problemMessages } from '#core/ui/form/form-problems.ts';
import { customerToServe } from '#features/customers/data/index.ts';
import { checkQuote } from '../draft/check-quote.ts';
import { draftOfQuote } from '../draft/draft-of-quote.ts';
import { draftTotals } from '../draft/draft-totals.ts';
import type { QuoteDraft } from '../draft/quote-draft.ts';
import type { QuoteRules } from '../quote-rules.ts';
import { keptTerms, termsOf } from '../quote-terms.ts';
import type { QuoteTotals } from '../quote-totals.ts';
import { type KnownCosts, withPartPrices } from './parts-of-quote.ts';
import { discountColumns, writeChanges, writeContent } from './quote-content.ts';
import { QuoteInvalid } from './quote-refused.ts';
import { quoteToChange, readWhole, refuseIfDisabled } from './quote-to-change.ts';

interface Origin {
  readonly sourceQuoteId?: string;
  readonly costs?: KnownCosts;
}

/**
 * Writes a new quote as a draft. Saving the same draft twice still makes one quote.
 *
 *     await writer.transaction(createQuote, draft, container.read(quoteRulesProvider));
 */
export async function createQuote(
  tx: SyncTransaction,
  draft: QuoteDraft,
  rules: QuoteRules,
  { sourceQuoteId, costs }: Origin = {},
): Promise<string> {
  if (await readRow(tx, quotes, tx.actor.tenantId, draft.id)) return draft.id;
  await refuseIfDisabled(tx);
  refuseInvalid(draft, rules);
  // A copy of an old quote may well be without a name.
  if (draft.customerId !== null && sourceQuoteId === undefined) {
    await customerToServe(tx, tx.actor.tenantId, draft.customerId);
  }
  const quote = await withPartPrices(tx, draft, costs);
  const totals = draftTotals(quote, rules.settings);
  const { currency, pricesIncludeTax } = quote;
  const number = await nextReference(tx, 'quote');
  const terms = keptTerms(rules.settings);
  const columns = { ...quoteColumns(quote, totals), currency, pricesIncludeTax, terms, sourceQuoteId };
  await tx.create(quotes, { ...columns, number, issuedAt: tx.now }, { id: quote.id });
  await writeContent(tx, quote, { totals, settings: rules.settings });
  return quote.id;
}

/**
 * Saves the changes that a member made to a quote since `before`. What colleagues have changed meanwhile is kept. If
 * the customer already has the quote, it gets a new revision number.
 */
export async function changeQuote(
  tx: SyncTransaction,
  { draft, before }: { readonly draft: QuoteDraft; readonly before: QuoteDraft },
  usual: QuoteRules,
): Promise<void> {
  const row = await quoteToChange(tx, 'edit', draft.id);
  const rules = { ...usual, settings: termsOf(row, usual.settings) };
  const stored = await readWhole(tx, draft.id);
  const current = draftOfQuote(stored);
  const merged = await withPickedCustomer(tx, mergeChanges(before, draft, current), current);
  if (sameValue(merged, current)) return;
  refuseInvalid(merged, rules, current);
  const lines = [...stored.counterLines, ...stored.devices.flatMap((device) => device.lines)];
  const quote = await withPartPrices(tx, merged, new Map(lines.map(({ id, unitCost }) => [id, unitCost])));
  const totals = draftTotals(quote, rules.settings);
  // The name and number shown are the customer's present ones. They are stored with another customer only.
  const isSameCustomer = quote.customerId !== null && quote.customerId === row.customerId;
  const columns = {
    ...quoteColumns(quote, totals),
    ...(isSameCustomer && { customerName: row.customerName, customerPhone: row.customerPhone }),
    terms: keptTerms(rules.settings),
  };
  const { customerId, customerName, customerPhone } = columns;
  await writeChanges(tx, quotes, {
    row,
    columns,
    also: {
      revision: row.status === 'sent' ? row.revision + 1 : row.revision,
      // Written although it never changes: it tells the server that the quote was edited, even if only its lines
      // were.
      pricesIncludeTax: row.pricesIncludeTax,
      // Name and phone number are replaced together with the customer. Otherwise the server could mix those of two
      // customers.
      ...(customerId !== row.customerId && { customerId, customerName, customerPhone }),
    },
  });
  await writeContent(tx, quote, {
    totals,
    settings: rules.settings,
    stored: { items: stored.devices, lines },
  });
}

/**
 * If the merged quote has a new customer, takes name and phone number from them, so that nothing is left of the former
 * one.
 */
async function withPickedCustomer(
  tx: SyncTransaction,
  quote: QuoteDraft,
  { customerId: former }: QuoteDraft,
): Promise<QuoteDraft> {
  const { customerId } = quote;
  if (customerId === null || customerId === former) return quote;
  const picked = await customerToServe(tx, tx.actor.tenantId, customerId);
  const customerPhone = (await readNumberToCall(tx, customerId)) ?? '';
  return { ...quote, customerName: picked.name, customerPhone };
}

function quoteColumns(quote: QuoteDraft, totals: QuoteTotals) {
  const { customerId, customerName, customerPhone, validUntil, priceTier } = quote;
  const { subtotal, taxTotal, roundingAdjustment, total, costTotal, margin } = totals;
  return {
    ...discountColumns(quote.discount, totals.discount),
    customerId,
    customerName: trimToNull(customerName),
    customerPhone: storedPhone(customerPhone) ?? null,
    validUntil,
    priceTier,
    subtotal,
    taxTotal,
    roundingAdjustment,
    total,
    costTotal,
    margin,
    note: trimToNull(quote.note),
    internalNote: trimToNull(quote.internalNote),
  } satisfies Partial<Row<typeof quotes>>;
}

/**
 * Checks the quote once more. The form did not see a colleague's changes, and a copied quote was in no form at all.
 */
function refuseInvalid(draft: QuoteDraft, rules: QuoteRules, stored?: QuoteDraft): void {
  const problems: (Text | ProblemText)[] = [];
  const say = (problem: Text | ProblemText) => String(problems.push(problem));
  const [field] = problemMessages(say, checkQuote(draft, rules, stored)).keys();
  if (field !== undefined) throw new QuoteInvalid(field, problems[0]!);
}
