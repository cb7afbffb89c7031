/*
 * Checks which average cost remains when the stock is corrected after a delivery. Each case lists
 * its movements in the order in which `averageCostOf` goes through them, as it does not sort, then
 * the expected average.
 */
import { expect, it } from 'vitest';
import { DAY, HOUR } from '#core/time/durations.ts';
import { averageCostOf } from './average-cost.ts';

/**
 * Without a reason such as 'damaged' or 'lost', a correction may be matched to an arrival. Without
 * a batch, it takes no delivery back.
 */
const unsaid = { reason: null, casePartId: null, batchId: null };
const bought = (qty: number, unitCost: number, day: number) =>
  ({ ...unsaid, type: 'purchase', qty, unitCost, occurredAt: day * DAY }) as const;
/**
 * The extra hour puts a correction after a delivery of the same day. It counts towards the two
 * days within which an arrival can be matched.
 */
const corrected = (qty: number, day: number) =>
  ({ ...unsaid, type: 'adjustment', qty, unitCost: 0, occurredAt: day * DAY + HOUR }) as const;

// In the first case, no arrival has exactly 45 pieces, so the correction goes to the latest recent
// one with more, the 50. That leaves 5 at 700 and 5 at 900, which makes 800.
it.each([
  ['after the next delivery', [bought(50, 700, 0), bought(5, 900, 1), corrected(-45, 1)], 800],
  ['about the next delivery', [bought(5, 700, 0), bought(50, 900, 1), corrected(-45, 1)], 800],
  [
    'and some of it is there after all',
    [bought(50, 700, 0), bought(5, 900, 1), corrected(-50, 1), corrected(5, 9)],
    800,
  ],
  [
    'once it was typed anew with its true price',
    [bought(5, 70, 0), bought(5, 700, 1), corrected(-5, 1)],
    700,
  ],
  [
    'before it is typed anew with its true price',
    [bought(5, 700, 0), bought(5, 7000, 1), corrected(-5, 1), bought(5, 900, 2)],
    800,
  ],
  [
    'that somebody took back, whichever it is',
    [bought(5, 700, 0), { ...bought(5, 7000, 1), batchId: 'b' }, { ...corrected(-5, 1), batchId: 'b' }],
    700,
  ],
  [
    'that somebody took back, though other pieces were corrected meanwhile',
    [
      bought(10, 700, 0),
      { ...bought(5, 7000, 1), batchId: 'b' },
      corrected(-2, 1),
      bought(4, 900, 2),
      { ...corrected(-5, 2), batchId: 'b' },
    ],
    767,
  ],
  [
    'among others of just as many pieces',
    [bought(1, 700, 0), bought(1, 800, 1), bought(1, 9000, 1), corrected(-1, 1)],
    750,
  ],
  [
    'that had been booked right, and a colleague added once more',
    [bought(5, 700, 0), corrected(5, 1), corrected(-5, 1), bought(5, 900, 2)],
    800,
  ],
  ['but too late to be about it', [bought(50, 700, 0), bought(50, 900, 5), corrected(-45, 9)], 800],
  [
    'where it was only the stock',
    [bought(50, 700, 0), corrected(-45, 8), bought(50, 900, 8), corrected(45, 9)],
    800,
  ],
  [
    'where new pieces were booked as found',
    [bought(50, 700, 0), corrected(-45, 8), bought(5, 900, 9), corrected(10, 30)],
    800,
  ],
])('knows what the pieces cost when a delivery is corrected %s', (_, movements, average) => {
  expect(averageCostOf(movements)).toBe(average);
});
