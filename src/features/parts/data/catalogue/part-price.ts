import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { mulDiv } from '#core/money/mul-div.ts';

/** Whether a part has no fixed price, or nobody has priced it yet, so that one is typed each time. */
export function hasOpenPrice({
  priceMode,
  sellPrice,
}: Pick<Row<typeof parts>, 'priceMode' | 'sellPrice'>): boolean {
  return priceMode === 'open' || sellPrice === 0;
}

/** The selling price of a part that is priced by margin: `marginBp` on top of its buying price. */
export function sellPriceFromMargin(buyPrice: number, marginBp: number): number {
  return buyPrice <= 0 ? 0 : mulDiv(buyPrice, 10_000 + marginBp, 10_000);
}

/** The margin on the buying price, in basis points. Undefined if the buying price is unknown or 0. */
export function partMarginBp(buyPrice: number | null, sellPrice: number): number | undefined {
  return buyPrice !== null && buyPrice > 0 ? mulDiv(sellPrice - buyPrice, 10_000, buyPrice) : undefined;
}
