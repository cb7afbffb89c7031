import type { StockMovementType } from '#core/codes/parts.ts';
import { type Day, dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { averagePrice, type PricedPieces } from '../average-price.ts';
import { partMarginBp } from '../catalogue/part-price.ts';

/** How many pieces left the shop in a month, such as `2026-03`. */
export interface PartMonth {
  readonly month: string;
  readonly used: number;
  readonly sold: number;
}

/** How a part did over the last twelve months. Amounts are missing where nothing was bought or sold. */
export interface PartStatistics {
  /** The oldest first. */
  readonly months: readonly PartMonth[];
  readonly averageBuyPrice: number | undefined;
  readonly averageSellPrice: number | undefined;
  readonly marginBp: number | undefined;
  /** How often the last piece went. */
  readonly stockOuts: number;
}

interface Moved {
  readonly at: number;
  readonly type: StockMovementType;
  readonly qty: number;
  /** How many the shop had then, in all its branches. */
  readonly qtyAfter: number | null;
  readonly unitCost: number | null;
}

interface Sold extends PricedPieces {
  readonly at: number;
}

/** `movements` are all that the reader may know of, in their order: those before that time tell how it began. */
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

/** The month of that day and the eleven before it. */
function monthsUntil(day: Day): string[] {
  const [year = 0, month = 0] = day.split('-').map(Number);
  return Array.from({ length: 12 }, (_, index) => {
    const count = year * 12 + month - 12 + index;
    return `${Math.floor(count / 12)}-${String((count % 12) + 1).padStart(2, '0')}`;
  });
}
