import type { StockMovementType } from '#core/codes/parts.ts';
import { type Day, dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { averagePrice, type PricedPieces } from '../average-price.ts';
import { partMarginBp } from '../catalogue/part-price.ts';

/** The pieces that were used or sold in a month, such as `2026-03`. */
export interface PartMonth {
  readonly month: string;
  readonly used: number;
  readonly sold: number;
}

/**
 * The use and the sales of a part in the last twelve months. Averages are undefined if nothing was bought or sold.
 */
export interface PartStatistics {
  /** Oldest first. */
  readonly months: readonly PartMonth[];
  readonly averageBuyPrice: number | undefined;
  readonly averageSellPrice: number | undefined;
  readonly marginBp: number | undefined;
  /** How many times the stock ran out. */
  readonly stockOuts: number;
}

interface Moved {
  readonly at: number;
  readonly type: StockMovementType;
  readonly qty: number;
  /** The stock after this movement, in all branches whose movements are told. */
  readonly qtyAfter: number | null;
  readonly unitCost: number | null;
}

interface Sold extends PricedPieces {
  readonly at: number;
}

/**
 * Calculates the statistics. `movements` must also contain older ones, oldest first: they tell the stock at the
 * beginning.
 */
export function partStatisticsOf(
  { movements, sales }: { readonly movements: readonly Moved[]; readonly sales: readonly Sold[] },
  today: Day,
  zone?: Zone,
): PartStatistics {
  const monthOf = (at: number) => dayOf(at, zone).slice(0, 7);
  const months = new Map(monthsUntil(today).map((month) => [month, { month, used: 0, sold: 0 }]));
  const bought: PricedPieces[] = [];
  let stock = 0;
  let stockOuts = 0;
  for (const { at, type, qty, qtyAfter, unitCost } of movements) {
    stock = qtyAfter ?? stock + qty;
    const month = months.get(monthOf(at));
    if (!month) continue;
    if (stock - qty > 0 && stock <= 0) stockOuts += 1;
    if (type === 'case_use' || type === 'case_return') month.used -= qty;
    else if (type === 'sale' || type === 'sale_return') month.sold -= qty;
    else if (type === 'purchase' && qty > 0 && unitCost !== null) bought.push({ qty, price: unitCost });
  }
  const averageBuyPrice = averagePrice(bought);
  const averageSellPrice = averagePrice(sales.filter(({ at, qty }) => qty > 0 && months.has(monthOf(at))));
  return {
    months: [...months.values()],
    averageBuyPrice,
    averageSellPrice,
    marginBp:
      averageSellPrice === undefined ? undefined : partMarginBp(averageBuyPrice ?? null, averageSellPrice),
    stockOuts,
  };
}

/** The last twelve months, oldest first. */
function monthsUntil(day: Day): string[] {
  const [year = 0, month = 0] = day.split('-').map(Number);
  return Array.from({ length: 12 }, (_, index) => {
    const count = year * 12 + month - 12 + index;
    return `${Math.floor(count / 12)}-${String((count % 12) + 1).padStart(2, '0')}`;
  });
}
