import { expect, it } from 'vitest';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { checkReturn, emptyReturn, valueAtCost, withReturned } from './typed-return.ts';

const screen = { id: 'écran', supplierId: 'sonatel', avgCost: 1000 } as PartSummary;
const hidden = { id: 'colle', avgCost: null } as PartSummary;

it('begins with a part and its supplier, and takes one more piece with each scan', () => {
  const typed = emptyReturn(screen);
  expect(typed.supplierId).toBe('sonatel');
  const lines = [hidden, screen, hidden].reduce(withReturned, typed.lines);
  expect(lines.map(({ part, qty }) => [part.id, qty])).toEqual([
    ['écran', 2],
    ['colle', 2],
  ]);
  expect([valueAtCost(typed.lines), valueAtCost(lines), valueAtCost([])]).toEqual([
    1000,
    undefined,
    undefined,
  ]);
});

it('asks for a supplier that the shop buys from, a paper and at least one piece', () => {
  const typed = { ...emptyReturn(screen), reference: 'AV-12' };
  const fine = { supplierId: undefined, reference: undefined, lines: [{ qty: undefined }] };
  expect(checkReturn(typed, ['sonatel'])).toEqual(fine);
  const wrong = checkReturn({ ...typed, reference: ' ', lines: [{ part: screen, qty: 0 }] }, []);
  expect(wrong).toEqual({
    supplierId: expect.anything(),
    reference: expect.anything(),
    lines: [{ qty: expect.anything() }],
  });
});
