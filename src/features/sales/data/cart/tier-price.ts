import type { PriceTier } from '#core/codes/sales.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { askedPrice } from '#core/money/asked-price.ts';
import type { Currency } from '#core/money/currency.ts';
import { hasOpenPrice } from '#features/parts/data/index.ts';

type Prices = Pick<Row<typeof parts>, 'sellPrice' | 'sellPriceSemiWholesale' | 'sellPriceWholesale'>;

/** The price of a part at a tier, or its retail price if it has none there. */
export function tierPrice(part: Prices, tier: PriceTier): number {
  const prices = {
    retail: part.sellPrice,
    semi_wholesale: part.sellPriceSemiWholesale,
    wholesale: part.sellPriceWholesale,
  };
  return prices[tier] ?? part.sellPrice;
}

/** What the counter asks for a piece. */
export function counterPrice(part: Prices, tier: PriceTier, currency: Currency): number {
  return askedPrice(tierPrice(part, tier), currency);
}

/** What a quote offers a piece for: as much as the counter will ask. Null if that is typed each time. */
export function quotedPrice(
  part: Prices & Pick<Row<typeof parts>, 'priceMode'>,
  tier: PriceTier,
  currency: Currency,
): number | null {
  return hasOpenPrice(part) ? null : counterPrice(part, tier, currency);
}
