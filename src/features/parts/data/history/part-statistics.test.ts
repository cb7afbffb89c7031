/*
 * Checks partStatisticsOf on movements and sales written by hand, without a database. One long
 * case holds a full year with its edges: rows before and after the twelve months, a purchase
 * without a cost, and amounts too large for exact floating-point sums. The table after it looks
 * only at how often the stock ran out, with and without a stored stock after each movement.
 */
import { expect, it } from 'vitest';
import type { StockMovementType } from '#core/codes/parts.ts';
import { partStatisticsOf } from './part-statistics.ts';

const moved = (day: string, type: StockMovementType, qty: number, unitCost: number | null = null) => ({
  at: Date.parse(day),
  type,
  qty,
  qtyAfter: null,
  unitCost,
});
const sold = (day: string, qty: number, price: number) => ({ at: Date.parse(day), qty, price });

it('tells what was used and sold month by month, and what it cost and brought in', () => {
  // The first two rows lie before the twelve months, so they only carry the stock from 9 to 0, and
  // that sale is no stock-out here. The five pieces without a cost stay out of the average.
  // 1_000_003 pieces at this price add up to about 1e20, far above Number.MAX_SAFE_INTEGER, yet
  // the average must equal the price exactly.
  const movements = [
    moved('2023-12-01', 'purchase', 9, 1),
    moved('2023-12-02', 'sale', -9),
    moved('2024-02-01', 'purchase', 3, 99_999_999_999_999),
    moved('2024-02-03', 'purchase', 1_000_000, 99_999_999_999_999),
    moved('2024-02-04', 'purchase', 5),
    moved('2024-03-04', 'case_use', -2),
    moved('2024-03-05', 'case_return', 1),
    // In Algiers this is the first of the month.
    moved('2024-12-31T23:30:00Z', 'sale', -4),
    moved('2025-02-01', 'sale', -1),
  ];
  const sales = [
    sold('2023-12-02', 9, 1),
    sold('2024-03-04', 1, 1000),
    sold('2025-01-02', 4, 2001),
    sold('2025-01-03', -1, 5),
  ];
  const { months, ...figures } = partStatisticsOf({ movements, sales }, '2025-01-15');
  expect(months.map(({ month }) => month).join(' ')).toBe(
    '2024-02 2024-03 2024-04 2024-05 2024-06 2024-07 2024-08 2024-09 2024-10 2024-11 2024-12 2025-01',
  );
  expect(months.filter(({ used, sold }) => used || sold)).toEqual([
    { month: '2024-03', used: 1, sold: 0 },
    { month: '2025-01', used: 0, sold: 4 },
  ]);
  // Two sales count: (1 × 1000 + 4 × 2001) / 5 = 1800.8, rounded to 1801. The one of 2023 is too
  // old, and the one of -1 piece is filtered out.
  expect(figures).toEqual({
    averageBuyPrice: 99_999_999_999_999,
    averageSellPrice: 1801,
    marginBp: -10_000,
    stockOuts: 0,
  });
});

it.each<[string, readonly number[], number, (readonly number[])?]>([
  ['counts each time the last piece went', [3, -3, 2, -3], 2],
  ['counts none where there was nothing before', [-1, 1, -1], 0],
  ['counts none where other branches had some left', [1, -1, 2, -2], 1, [9, 8, 2, 0]],
])('%s', (_name, quantities, stockOuts, after) => {
  // Without `after`, the stock is the running sum: 3, 0, 2, -1 runs out twice. In the last case
  // the own sum would be 1, 0, 2, 0, also twice, but the stored 9, 8, 2, 0 reaches zero once.
  const movements = quantities.map((qty, index) => ({
    ...moved(`2025-01-0${index + 1}`, 'adjustment', qty),
    qtyAfter: after?.[index] ?? null,
  }));
  expect(partStatisticsOf({ movements, sales: [] }, '2025-01-15')).toMatchObject({
    stockOuts,
    averageBuyPrice: undefined,
    averageSellPrice: undefined,
    marginBp: undefined,
  });
});
