/*
 * Checks what `seenAtIntake` returns for a device that came back with accessories and condition
 * like those of its former visit.
 */
import { expect, it } from 'vitest';
import { seenAtIntake } from './seen-at-intake.ts';

/**
 * Serves both as the former visit and as the base of each row.
 */
const copied = { accessories: ['charger'], condition: ['scratched'], conditionNote: 'Coin droit' };
const nothing = { accessories: [], condition: [], conditionNote: null };

it.each([
  ['nothing that was only copied', copied, nothing],
  ['what was checked, though it is the same', { ...copied, checksIntake: { wifi: 'ok' } }, copied],
  [
    'accessories that others were added to',
    { ...copied, accessories: ['charger', 'sim'] },
    { ...nothing, accessories: ['charger', 'sim'] },
  ],
  [
    'the whole condition once a part of it has changed',
    { ...copied, conditionNote: null },
    { ...copied, accessories: [], conditionNote: null },
  ],
])('counts, for a device that came back, %s', (_, noted, seen) => {
  // `noted` is spread last, so that a row can replace the missing intake checks.
  const device = { checksIntake: undefined, reopenedFromItemId: 'former', ...noted };
  expect(seenAtIntake(device, [{ id: 'former', ...copied }])).toEqual(seen);
});
