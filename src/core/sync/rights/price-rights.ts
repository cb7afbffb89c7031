import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { percentOf } from '#core/money/percent.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { type Asked, type Change, closed } from './asked.ts';

// Who may set a price, and who may lower one. Screens say so before anything is saved: for a sale `cart-issues.ts`, for a quote
// `check-quote.ts`.

/** Whoever may set the prices of repairs. */
export const setsPrices = ['cases.set_price'] as const;

/** A discount may not exceed the limit in its author's role. */
const withinHighestDiscount: Asked = {
  who: 'nobody',
  code: 'discount_limit_exceeded',
  unless({ values, writers: { highestDiscount } }) {
    if (highestDiscount === undefined) return true;
    const most = Math.round(highestDiscount * 100);
    if (Number(values.discountPercentBp ?? 0) > most) return false;
    // The total of a new quote is known only once it has lines, so there only the percentage is checked.
    const { subtotal, discountAmount } = values;
    return subtotal === undefined || Number(discountAmount ?? 0) <= percentOf(Number(subtotal), most);
  },
};

/** A sale or a quote gets a discount only from members with that right, up to the limit of their role. */
export const givesDiscounts: Asked = { who: ['discounts.apply'], also: withinHighestDiscount };

/** Everybody may sell at retail prices, even where a colleague had offered a lower one. */
export const pricedAtTier = {
  who: ['sales.use_price_tiers'],
  unless: (_, tier) => tier === 'retail',
} as const satisfies Asked;

/** For sales and quotes alike. */
export const specialPrices = {
  priceTier: pricedAtTier,
  discountAmount: givesDiscounts,
  discountPercentBp: givesDiscounts,
} as const;

/** A price at the counter that differs from the usual one is a discount. */
export const pricesOfSoldLine = {
  priceTier: ['sales.use_price_tiers'],
  priceOverridden: ['discounts.apply'],
} as const;

/** What a device of a repair costs. The columns that no button changes are closed. */
export const priceOfDevice = {
  ...closed('discountAmount', 'discountPercentBp', 'discountReason', 'extraFees', 'externalCost'),
  ...closed('taxRateBp', 'warrantyDays', 'warrantyUntil'),
  laborPrice: setsPrices,
  proposedPrice: setsPrices,
  diagnosisFee: setsPrices,
  agreedPrice: { who: setsPrices, unless: wasOffered },
} as const;

/** The customer may accept any price that was offered for the device, even after a later offer. */
async function wasOffered({ read, before }: Change, price?: SqlValue): Promise<boolean> {
  const device = before as Row<typeof caseItems> | undefined;
  if (!device || price === null || price === device.proposedPrice) return device !== undefined;
  const offers = sql`${quoteVersions} WHERE case_item_id = ${device.id} AND amount = ${Number(price)}`;
  return (await countRows(read, offers)) > 0;
}
