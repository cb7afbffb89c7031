/*
 * Checks the storage fee: 45 days less 30 free ones at 5,000 a day make 75,000. A cap is cut to a
 * whole number, and one that is not a number sets no limit.
 */
import { expect, it } from 'vitest';
import { storageFee } from './storage-fee.ts';

it.each([
  [45, {}, 75_000],
  [30, {}, 0],
  [45, { cap: 50_000 }, 50_000],
  [45, { cap: 62_500.9 }, 62_500],
  [45, { cap: 0 }, 0],
  [45, { cap: 'none' }, 75_000],
  [45, { per_day: -5_000 }, 0],
  [45, { enabled: false }, 0],
])('asks for %i days with %j', (days, changed, fee) => {
  const set = { enabled: true, after_days: 30, per_day: 5_000, ...changed };
  const settings = Object.entries(set).map(([key, value]) => [`cases.storage_fee_${key}`, value]);
  expect(storageFee(days, Object.fromEntries(settings))).toBe(fee);
});
