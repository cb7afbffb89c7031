import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { addDays } from '#core/time/day.ts';
import { quotedPrice } from '#features/sales/data/index.ts';
import { draftOfQuote } from '../draft/draft-of-quote.ts';
import { draftTotals, taxRateOf } from '../draft/draft-totals.ts';
import type { QuoteDiscount, QuoteDraft, QuoteLineDraft } from '../draft/quote-draft.ts';
import type { QuoteRules } from '../quote-rules.ts';
import { termsOf } from '../quote-terms.ts';
import { readPartsOf } from './parts-of-quote.ts';
import { readWhole, refuseIfDisabled } from './quote-to-change.ts';
import { createQuote } from './save-quote.ts';

interface Duplicate {
  /** The id of the new quote. Duplicating twice with the same id still makes one quote. */
  readonly id: string;
  readonly quoteId: string;
  /** Keeps the prices of the old quote, even if parts cost more today. Only for members who may set prices. */
  readonly keepsPrices: boolean;
}

/** Copies a quote as a new draft, at today's prices unless told otherwise. Returns its id. */
export async function duplicateQuote(
  tx: SyncTransaction,
  { id, quoteId, keepsPrices }: Duplicate,
  rules: QuoteRules,
): Promise<string> {
  await refuseIfDisabled(tx);
  const stored = await readWhole(tx, quoteId);
  const source = draftOfQuote(stored);
  const known = await readPartsOf(tx, tx.actor.tenantId, source);
  const costs = new Map<string, number | null>();
  const { currency, pricesIncludeTax } = rules.settings;
  const again = (line: QuoteLineDraft): QuoteLineDraft => {
    const part = known.get(line.partId ?? '');
    const copy = { ...repriced(line, part, { keepsPrices, currency }), id: newId() };
    // The server stores a cost of 0 where nobody knows it. The part may have one by now.
    costs.set(copy.id, line.unitCost || null);
    return copy;
  };
  // A rate that was the shop's usual one follows the shop. Another one was chosen.
  const formerTerms = termsOf(stored, rules.settings);
  const rateOf = ({ taxRateBp }: Pick<QuoteLineDraft, 'taxRateBp'>) =>
    taxRateBp === taxRateOf({ taxRateBp: null }, formerTerms) || stored.terms === null ? null : taxRateBp;
  const draft: QuoteDraft = {
    ...source,
    currency,
    // Kept prices mean what they meant.
    pricesIncludeTax: keepsPrices ? source.pricesIncludeTax : pricesIncludeTax,
    id,
    issuedOn: null,
    validUntil: addDays(rules.today, rules.settings.validityDays),
    devices: source.devices.map((device) => ({
      ...device,
      id: newId(),
      taxRateBp: rateOf(device),
      lines: device.lines.map(again),
    })),
    counterLines: source.counterLines.map((line) => ({ ...again(line), taxRateBp: rateOf(line) })),
  };
  return createQuote(tx, withinPrices(draft, rules), rules, { sourceQuoteId: quoteId, costs });
}

/** Lowers discounts that are now higher than the price they are taken from. Otherwise the copy could not be saved. */
function withinPrices(draft: QuoteDraft, { settings }: QuoteRules): QuoteDraft {
  const { discount, devices } = draftTotals(draft, settings);
  const within = (given: QuoteDiscount, most: number) =>
    given.discountPercentBp === null ? { ...given, discountAmount: most } : given;
  return {
    ...draft,
    discount: within(draft.discount, discount),
    devices: draft.devices.map((device, index) => ({
      ...device,
      discount: within(device.discount, devices[index]!.discount),
    })),
  };
}

/** A line at the part's present price. If the shop no longer sells the part, the line becomes a typed one. */
function repriced(
  line: QuoteLineDraft,
  part: Row<typeof parts> | undefined,
  { keepsPrices, currency }: Pick<Duplicate, 'keepsPrices'> & Pick<QuoteDraft, 'currency'>,
): QuoteLineDraft {
  if (line.kind === 'free') return line;
  const asNew = { ...line, priceOverridden: false };
  if (!part?.isActive) return { ...asNew, kind: 'free', partId: null, sku: null, givenPrice: null };
  const givenPrice = quotedPrice(part, line.priceTier, currency);
  const unitPrice = keepsPrices || givenPrice === null ? line.unitPrice : givenPrice;
  const most = (numberIn(unitPrice) ?? 0) * (numberIn(line.qty) ?? 0);
  const discountAmount = Math.min(numberIn(line.discountAmount) ?? 0, most);
  return { ...asNew, givenPrice, unitPrice, discountAmount };
}
