/*
 * Checks how the lines of a supplier return grow, what they are worth and which fields report
 * problems, using one part with costs and one without.
 */
import { expect, it } from 'vitest';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { checkReturn, emptyReturn, valueAtCost, withReturned } from './typed-return.ts';

const screen = {
  id: 'écran',
  supplierId: 'sonatel',
  trackStock: true,
  avgCost: 1000,
  buyPrice: 1200,
} as PartSummary;
/**
 * Both costs are null, so a single line of this part is enough to leave the value of a whole
 * return undefined.
 */
const hidden = { id: 'colle', trackStock: true, avgCost: null, buyPrice: null } as PartSummary;

it('begins with a part and its supplier, and takes one more piece with each scan', () => {
  const typed = emptyReturn(screen);
  expect(typed.supplierId).toBe('sonatel');
  // From one écran, the scans add a colle line, raise écran to 2, then colle to 2. `typed.lines`
  // must still hold one piece afterwards, or the values 1000 and 1200 below would double.
  const lines = [hidden, screen, hidden].reduce(withReturned, typed.lines);
  expect(lines.map(({ part, qty }) => [part.id, qty])).toEqual([
    ['écran', 2],
    ['colle', 2],
  ]);
  expect(valueAtCost(typed.lines, 'weightedAverage')).toBe(1000);
  expect(valueAtCost(typed.lines, 'lastPurchase')).toBe(1200);
  expect(valueAtCost(lines, 'lastPurchase')).toBeUndefined();
  expect(valueAtCost([], 'lastPurchase')).toBeUndefined();
});

it('asks for a supplier that the shop buys from, a paper and at least one piece', () => {
  const typed = { ...emptyReturn(screen), reference: 'AV-12' };
  const fine = { supplierId: undefined, reference: undefined, lines: [{ qty: undefined }] };
  expect(checkReturn(typed, ['sonatel'])).toEqual(fine);
  // No supplier is active, the reference is only a space and the quantity is 0, so all three
  // fields must report something.
  const wrong = checkReturn({ ...typed, reference: ' ', lines: [{ part: screen, qty: 0 }] }, []);
  expect(wrong).toEqual({
    supplierId: expect.anything(),
    reference: expect.anything(),
    lines: [{ qty: expect.anything() }],
  });
});
