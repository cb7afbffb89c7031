import { averagePrice } from '../average-price.ts';

/**
 * The average cost of a piece in stock after a delivery. A negative stock counts as empty.
 *
 *     averageCostAfter({ qty: 4, averageCost: 1000 }, { qty: 6, unitCost: 1300 }) // 1180
 */
export function averageCostAfter(
  stock: { readonly qty: number; readonly averageCost: number | null },
  received: { readonly qty: number; readonly unitCost: number },
): number {
  const average = averagePrice([
    { qty: Math.max(0, stock.qty), price: stock.averageCost ?? received.unitCost },
    { qty: received.qty, price: received.unitCost },
  ]);
  return average ?? received.unitCost;
}
