/*
 * Checks how visitsIn divides a repair's fees between an earlier visit and the present one, with
 * and without a stored bill for the earlier one.
 */
import { expect, it } from 'vitest';
import { visitsIn } from './visits.ts';

const terms = { taxEnabled: false, pricesIncludeTax: true, defaultTaxRate: 1900, roundTotalTo: 100 };
const fee = (id: string, amount: number) => ({ id, type: 'delivery', label: 'Taxi', amount });
const repair = {
  status: 'in_progress',
  currentCycle: 2,
  taxEnabled: null,
  pricesIncludeTax: null,
  extraFeeLines: JSON.stringify([fee('a', 50_000), fee('b', 80_000)]),
  extraFees: 130_000,
  storageFee: 0,
  discountAmount: 0,
  discountPercentBp: null,
} as const;
const device = { decision: 'accepted', billableAmount: 500_000, taxAmount: 0 } as const;
const devices = [
  { ...device, cycle: 1 },
  { ...device, cycle: 2 },
];

it.each([
  ['all fees in its row, of which the first was billed', 550_000, null, [50_000, 80_000]],
  ['all fees in its row, of which none was billed', 500_000, null, [0, 130_000]],
  [
    'the fees of each visit apart',
    590_000,
    { terms, extras: { fees: 90_000, discount: 0, rounding: 0, feeLines: [fee('c', 90_000)] } },
    [90_000, 130_000],
  ],
])('knows the fees of each visit of a repair with %s', (_, billedTotal, bill, fees) => {
  // Only the first visit has a row here; the present one comes from `currentCycle`.
  const cycles = [{ number: 1, billedTotal, bill: bill && JSON.stringify(bill) }];
  const visits = visitsIn({ repair, cycles, devices }, terms);
  // Without a bill, 550,000 less the device's 500,000 leaves 50,000, which the first fee explains
  // exactly. Stored fee lines take nothing from the repair's row, so all 130,000 stays with the
  // present visit.
  expect(visits.map(({ besides }) => besides.fees)).toEqual(fees);
});
