/*
 * Runs `checkAdjustment` with 5 pieces in stock through both modes, at and beyond their limits.
 */
import { expect, it } from 'vitest';
import { notWholeNumber } from '#core/ui/fields/field-errors.ts';
import { checkAdjustment } from './check-adjustment.ts';
import { noChange, outOfRange } from './texts.ts';

/**
 * The note is a blank on purpose: the last test relies on it counting as missing.
 */
const typed = { quantity: 1, reason: 'lost', note: ' ' } as const;

it.each([
  ['by', 5, undefined],
  ['by', -1_000_000, undefined],
  ['by', 0, noChange],
  ['by', 'invalid', notWholeNumber],
  ['by', 1_000_001, { text: outOfRange, numbers: { least: -1_000_000, most: 1_000_000 } }],
  ['to', 0, undefined],
  ['to', 5, noChange],
  ['to', -1, { numbers: { least: 0 } }],
  ['to', 1_000_006, { numbers: { most: 1_000_005 } }],
] as const)('with 5 in stock, %s %s', (mode, quantity, problem) => {
  const found = checkAdjustment({ ...typed, mode, quantity }, 5).quantity;
  // `toMatchObject` compares just the listed fields, so the `to` rows settle the limit and leave
  // the wording open.
  if (problem) expect(found).toMatchObject(problem);
  else expect(found).toBeUndefined();
});

it('asks for a note where no reason fits', () => {
  expect(checkAdjustment({ ...typed, mode: 'by', reason: 'other' }, 5).note).toBeDefined();
});
