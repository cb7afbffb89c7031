import { mulDiv } from '#core/money/mul-div.ts';

/** What a part is sold for when it follows its buying price, `marginBp` above it. */
export function sellPriceFromMargin(buyPrice: number, marginBp: number): number {
  return buyPrice <= 0 ? 0 : mulDiv(buyPrice, 10_000 + marginBp, 10_000);
}

/** How far a price is above what was paid, in basis points of that; nothing where nothing was paid. */
export function partMarginBp(buyPrice: number | null, sellPrice: number): number | undefined {
  return buyPrice !== null && buyPrice > 0 ? mulDiv(sellPrice - buyPrice, 10_000, buyPrice) : undefined;
}
