import { mulDiv } from '#core/money/mul-div.ts';

/**
 * What a piece in stock costs on average once more have arrived. Pieces that are missing from a negative stock count
 * for nothing.
 *
 *     averageCostAfter({ qty: 4, averageCost: 1000 }, { qty: 6, unitCost: 1300 }) // 1180
 */
export function averageCostAfter(
  stock: { readonly qty: number; readonly averageCost: number | null },
  received: { readonly qty: number; readonly unitCost: number },
): number {
  const before = Math.max(0, stock.qty);
  const pieces = before + received.qty;
  if (pieces <= 0) return received.unitCost;
  const value = before * (stock.averageCost ?? received.unitCost) + received.qty * received.unitCost;
  return mulDiv(value, 1, pieces);
}
