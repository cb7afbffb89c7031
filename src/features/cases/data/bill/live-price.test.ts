/*
 * Checks the price of a single device, then the comparison of agreed and actual prices over a
 * repair with two devices, both with an overrun threshold of 10 percent.
 */
import { expect, it } from 'vitest';
import { someDetails } from '../../testing/some-details.ts';
import { comparePrices } from './compare-prices.ts';
import { computeDeviceLivePrice } from './live-price.ts';

const item = {
  laborPrice: 0,
  laborFree: false,
  extraFees: 0,
  discountAmount: 0,
  agreedPrice: 10_000,
  decision: 'accepted',
} as const;
const part = { qty: 1, sellPrice: 0, warrantyFree: false, state: 'used' } as const;

// The flag does not follow the rounded percentage: 11,001 against 10,000 is 10.01 percent and an
// overrun, though 10 is reported. Nor does a discount hide a rise: 12,000 less 5000 ends at 7000
// and still counts as one. 199 against 200 is -0.5 percent and rounds away from zero to -1. Fees
// beside free labour are no overrun, but a part sold for 1 makes them one.
it.each([
  ['a rise of just the threshold', { laborPrice: 11_000 }, [], { isOverrun: false, overrunPercent: 10 }],
  ['a rise above it', { laborPrice: 11_001 }, [], { isOverrun: true, overrunPercent: 10 }],
  ['halves of a percent', { laborPrice: 199, agreedPrice: 200 }, [], { overrunPercent: -1 }],
  [
    'a discount beside a rise',
    { laborPrice: 12_000, discountAmount: 5000 },
    [],
    { total: 7000, isOverrun: true },
  ],
  ['a discount above the price', { laborPrice: 100, discountAmount: 500 }, [], { total: 0 }],
  ['no answer yet', { laborPrice: 99_000, decision: 'pending' }, [], { isOverrun: false }],
  [
    'parts that are free or went back',
    { laborPrice: 500 },
    [
      { ...part, qty: 2, sellPrice: 300 },
      { ...part, sellPrice: 9000, warrantyFree: true },
      { ...part, sellPrice: 9000, state: 'returned' },
    ],
    { total: 1100 },
  ],
  ['free labour with fees', { laborFree: true, extraFees: 99_000 }, [], { total: 99_000, isOverrun: false }],
  [
    'free labour with a part',
    { laborFree: true, extraFees: 99_000 },
    [{ ...part, sellPrice: 1 }],
    { isOverrun: true },
  ],
] as const)('prices %s', (_, change, parts, expected) => {
  expect(computeDeviceLivePrice({ ...item, ...change }, parts, 10)).toMatchObject(expected);
});

// The first device is an overrun in both rows, at 6000 against an agreed 5000. With 3000 for the
// second the repair costs 9000 against 8000; with 0 it costs 6000, and the warning is dropped.
it.each([
  ['warns of a repair that costs more', 3000, { agreed: 8000, actual: 9000, isOverrun: true }],
  ['stays silent where another device costs less', 0, { agreed: 8000, actual: 6000, isOverrun: false }],
])('%s', (_, laborPrice, compared) => {
  const [phone] = someDetails(0).delivered.devices;
  const priceOf = (laborPrice: number, agreedPrice: number) =>
    computeDeviceLivePrice({ ...item, laborPrice, agreedPrice }, [], 10);
  const prices = new Map([
    ['dearer', priceOf(6000, 5000)],
    ['other', priceOf(laborPrice, 3000)],
  ]);
  // `comparePrices` looks the prices up by device id and leaves out a device without one, so the
  // ids must be the keys of the map.
  const devices = [...prices.keys()].map((id) => ({ ...phone!, id }));
  expect(comparePrices(devices, prices)).toEqual(compared);
});
