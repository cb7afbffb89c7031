import { sumIfKnown, sumOf } from '#core/data/group-by.ts';
import type { Reader } from '#core/db/database.ts';
import type { Text } from '#core/l10n/text.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import { daysBetween } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import type { Period } from '#core/time/period.ts';
import { readPartCategoryNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import type { ReportViewer } from '../report/report.ts';
import { totalsBy } from '../totals-by.ts';
import { listStockedParts, type StockedPart } from './stocked-parts.ts';

export interface Stock {
  /** `cost` is undefined if the member may not see it. */
  readonly total: Omit<StockValue, 'cost'> & { readonly cost: number | null | undefined };
  /** By category of parts, the most valuable first. */
  readonly byCategory: readonly { readonly name: Text | null; readonly sale: number }[];
  readonly movement: StockMovement;
  /** Parts of which more were taken than the stock had. */
  readonly negative: readonly StockedPart[];
  readonly mostUsed: readonly StockedPart[];
  /** The parts to order, the most urgent first. */
  readonly low: readonly StockedPart[];
  /** Parts that nobody has needed for a long time, the longest first. */
  readonly dead: readonly StockedPart[];
}

interface StockValue {
  /** The number of different parts in stock. */
  readonly parts: number;
  readonly qty: number;
  /** Null if the cost of some pieces is unknown. */
  readonly cost: number | null;
  readonly sale: number;
}

export interface StockMovement {
  /** Pieces used in repairs. */
  readonly consumed: number;
  /** Pieces sold at the counter. */
  readonly sold: number;
  /** Between the stock at the start and at the end of the period. */
  readonly averageStock: number;
  /** How often the average stock was used up. */
  readonly rotation: number | null;
  /** How many days the current stock will last. */
  readonly daysOfCover: number | null;
}

const deadStockDaysSetting = setting('stock.dead_stock_days', 90);

/** The stock with its value and movements, and the parts that need attention. */
export async function readStock(read: Reader, viewer: ReportViewer, filters: ReportFilters): Promise<Stock> {
  const settings = await readTenantSettings(read, viewer.tenantId);
  const parts = await listStockedParts(read, viewer, filters);
  const active = parts.filter(({ isActive }) => isActive);
  const idleSince = viewer.now - deadStockDaysSetting.of(settings) * DAY;
  const categories = totalsBy(parts, ({ partCategoryId }) => partCategoryId, worthOf, {
    named: await readPartCategoryNames(read, viewer),
    largest: ['sale'],
  });
  const total = worthOf(parts);
  return {
    total: { ...total, cost: viewer.seesCosts ? total.cost : undefined },
    byCategory: categories.filter(({ qty }) => qty > 0),
    movement: movementOf(parts, filters.period),
    negative: parts.filter(({ qty }) => qty < 0),
    mostUsed: parts.filter(({ used }) => used > 0).sort((a, b) => b.used - a.used),
    low: active
      .filter(({ available, alertThreshold }) => available <= Math.max(0, alertThreshold))
      .sort((a, b) => shareLeft(a) - shareLeft(b)),
    dead: active
      .filter(({ qty, lastMovementAt }) => qty > 0 && (lastMovementAt === null || lastMovementAt < idleSince))
      .sort((a, b) => (a.lastMovementAt ?? 0) - (b.lastMovementAt ?? 0)),
  };
}

/** The value of the stock. Missing pieces of a negative stock count as 0. */
function worthOf(parts: readonly StockedPart[]): StockValue {
  const inStock = parts.filter(({ qty }) => qty > 0);
  return {
    parts: inStock.length,
    qty: sumOf(inStock, ({ qty }) => qty),
    cost: sumIfKnown(inStock, ({ cost = 0 }) => cost),
    sale: sumOf(inStock, ({ qty, sellPrice }) => qty * sellPrice),
  };
}

/** The available stock relative to the part's minimum. */
function shareLeft({ available, alertThreshold }: StockedPart): number {
  return available / Math.max(1, alertThreshold);
}

function movementOf(parts: readonly StockedPart[], period: Period): StockMovement {
  const now = sumOf(parts, ({ qtyInReach }) => qtyInReach);
  const consumed = sumOf(parts, ({ used }) => used);
  const averageStock =
    now - sumOf(parts, ({ movedSinceStart, movedSinceEnd }) => movedSinceStart + movedSinceEnd) / 2;
  const consumedADay = consumed / (daysBetween(period.from, period.to) + 1);
  return {
    consumed,
    sold: sumOf(parts, ({ sold }) => sold),
    averageStock: rounded(averageStock, 1),
    rotation: averageStock > 0 ? rounded(consumed / averageStock, 2) : null,
    daysOfCover: consumedADay > 0 ? rounded(Math.max(0, now) / consumedADay, 1) : null,
  };
}

const rounded = (figure: number, decimals: number) => Number(figure.toFixed(decimals));
