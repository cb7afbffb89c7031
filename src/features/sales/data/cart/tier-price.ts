import type { PriceTier } from '#core/codes/sales.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';

type Prices = Pick<Row<typeof parts>, 'sellPrice' | 'sellPriceSemiWholesale' | 'sellPriceWholesale'>;

/** What a part costs at a tier. One without a price of its own there costs what it does at retail. */
export function tierPrice(part: Prices, tier: PriceTier): number {
  const prices = {
    retail: part.sellPrice,
    semi_wholesale: part.sellPriceSemiWholesale,
    wholesale: part.sellPriceWholesale,
  };
  return prices[tier] ?? part.sellPrice;
}
