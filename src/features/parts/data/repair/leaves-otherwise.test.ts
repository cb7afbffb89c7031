/*
 * Goes through the states of a part for a repaired device, an unrepaired one, and one that is not
 * leaving.
 */
import { expect, it } from 'vitest';
import { leavesOtherwise } from './leaves-otherwise.ts';

it.each([
  ['repaired', 'planned', true],
  ['repaired', 'reserved', true],
  ['repaired', 'used', false],
  ['given up', 'planned', false],
  ['given up', 'used', true],
  ['given up', 'returned', false],
  ['of the visit before', 'used', false],
] as const)('asks of a device that is %s about a part that is %s: %s', (caseItemId, state, asks) => {
  // The device of the visit before is missing here, so nothing is asked about its parts.
  const devices = [
    { id: 'repaired', isRepaired: true },
    { id: 'given up', isRepaired: false },
  ];
  expect(leavesOtherwise({ caseItemId, state }, devices)).toBe(asks);
});
