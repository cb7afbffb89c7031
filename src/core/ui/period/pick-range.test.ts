/*
 * Checks that picks pair up into ranges: a pick after a finished range starts anew, and the next
 * pick closes it with the earlier day first.
 */
import { expect, it } from 'vitest';
import { pickInRange } from './pick-range.ts';

it('takes two days for a range, in whichever order, and the third begins another', () => {
  const last = { from: '2026-01-01', to: '2026-01-31' };
  const begun = pickInRange(last, '2026-03-10');
  expect(begun).toMatchObject({ from: '2026-03-10', to: '2026-03-10' });
  expect(pickInRange(begun, '2026-03-20')).toEqual({ from: '2026-03-10', to: '2026-03-20' });
  // Goes on from `begun` a second time, which works because picking returns a new range.
  const ended = pickInRange(begun, '2026-03-02');
  expect(ended).toEqual({ from: '2026-03-02', to: '2026-03-10' });
  expect(pickInRange(ended, '2026-03-05')).toMatchObject({ from: '2026-03-05', to: '2026-03-05' });
});
