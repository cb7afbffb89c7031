/*
 * Tests which price lines are suggested for a device and in what order, then what tapping a line
 * overwrites. The first part runs over one shared list whose labels say whom each line is meant
 * for, and compares labels only. The second applies one line to differently filled fields.
 */
import { expect, it } from 'vitest';
import type { LaborPriceLine } from '../../data/labor-prices.ts';
import { suggestLaborPrices, withLaborPrice } from './labor-suggestions.ts';

/**
 * The label doubles as the id, so labels have to differ within a list. With the defaults, a line
 * fits every device.
 */
const line = (
  repairLabel: string,
  brand: string | null = null,
  model: string | null = null,
  deviceCategoryId: string | null = null,
): LaborPriceLine => ({ id: repairLabel, repairLabel, price: 100, brand, model, deviceCategoryId });

/**
 * Case and spacing differ from the devices asked about, so the matches hold only if both sides are
 * normalised first. The line with a model but no brand must never be suggested.
 */
const lines = [
  line('any device'),
  line('any phone', null, null, 'phone'),
  line('any tablet', null, null, 'tablet'),
  line('a model without its brand', null, 'A54'),
  line('all of Samsung', 'SAMSUNG'),
  line('a series', 'Samsung', 'galaxy a'),
  line('this very model', 'Samsung', ' Galaxy  A54 '),
  line('another model', 'Samsung', 'S23'),
  line('another brand', 'Apple'),
];

const suggested = (brand: string | null, model: string | null, deviceCategoryId: string | null) =>
  suggestLaborPrices({ brand, model, deviceCategoryId }, lines).map(({ repairLabel }) => repairLabel);

// The matches rank 0, 1, 2, 3 and 3. The last two tie, and the line with a category goes before
// the one without.
it('suggests what was meant for the device, the closest first', () => {
  expect(suggested('Samsung', 'Galaxy A54', 'phone')).toEqual([
    'this very model',
    'a series',
    'all of Samsung',
    'any phone',
    'any device',
  ]);
});

// A missing category rules nothing out, whereas a missing brand rules out all lines that name one.
// The two lines with a category tie and are sorted by label.
it('offers every category for a device of none', () => {
  expect(suggested(null, null, null)).toEqual(['any phone', 'any tablet', 'any device']);
});

/**
 * The prices differ from each other, so the result shows which line a price came from.
 */
const screen = { ...line('Screen'), price: 8000 };
const battery = { ...line('Battery'), price: 3000 };
const blank = { laborPrice: undefined, proposedPrice: undefined, proposedRepair: '' };

// Each row lays its fields over the blank ones and then taps the battery. After the screen, both
// prices are 8000, which is a line's price, so 3000 replaces it; a typed 9000 differs from the
// empty labour price and stays.
it.each([
  ['fills in a line', {}, ['Battery', 3000]],
  [
    'replaces the line that was tapped by mistake',
    withLaborPrice(blank, screen, [screen]),
    ['Battery', 3000],
  ],
  [
    'replaces the price of the wrong line where the words were typed',
    withLaborPrice({ ...blank, proposedRepair: 'New cells' }, screen, [screen]),
    ['New cells', 3000],
  ],
  ['keeps a typed price', { proposedPrice: 9000 }, ['Battery', 9000]],
  ['keeps typed words', { proposedRepair: 'New cells' }, ['New cells', 3000]],
])('%s', (_, typed, [repair, price]) => {
  // The list has to hold the line tapped before, as its price and label are recognised by looking
  // them up there.
  const filled = withLaborPrice({ ...blank, ...typed }, battery, [screen, battery]);
  expect(filled).toEqual({ laborPrice: 3000, proposedPrice: price, proposedRepair: repair });
});
