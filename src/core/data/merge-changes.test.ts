/*
 * Checks how two people's edits to one record are combined. A row of the first table names only
 * the fields that `mine` and `theirs` change and those expected afterwards, as each is spread over
 * the shared `before`. The second table wraps lists of fees in a repair and asks whether the merge
 * would drop a change of mine.
 */
import { expect, it } from 'vitest';
import { losesChanges, mergeChanges } from './merge-changes.ts';

interface Fee {
  /**
   * Without an `id`, a line is matched by its whole value, so `Film` counts as new.
   */
  readonly id?: string;
  readonly label: string;
  readonly amount?: number;
}

const taxi: Fee = { id: 'taxi', label: 'Taxi', amount: 400 };
const box: Fee = { id: 'box', label: 'Boîte', amount: 100 };
/**
 * `checks` holds only texts and merges name by name. `discount` holds numbers and is taken whole:
 * 10 percent against an amount of 300 gives 10 and 0, not 10 and 300.
 */
const before = {
  note: 'Urgent',
  tags: ['vip'],
  rights: new Set(['sell', 'refund']),
  checks: { touch: 'ok', wifi: 'ok', sim: 'ok' } as Readonly<Record<string, string>>,
  discount: { percent: 0, amount: 100 },
  fees: [taxi, box],
};

// Order counts in the lists: entries follow `theirs`, then come my additions, so `ami` stands
// before `école`.
it.each<[string, Partial<typeof before>, Partial<typeof before>, Partial<typeof before>]>([
  ['different fields', { note: 'Demain' }, { tags: [] }, { note: 'Demain', tags: [] }],
  ['the same field', { note: 'Demain' }, { note: 'Lundi' }, { note: 'Demain' }],
  ['words that both have changed', { tags: ['école'] }, { tags: ['vip', 'ami'] }, { tags: ['ami', 'école'] }],
  [
    'ticks that each has set or taken off',
    { rights: new Set(['sell', 'refund', 'print']) },
    { rights: new Set(['sell']) },
    { rights: new Set(['sell', 'print']) },
  ],
  [
    'checks that each has made, corrected or cleared',
    { checks: { touch: 'fail', wifi: 'ok', camera: 'ok' } },
    { checks: { touch: 'ok', wifi: 'fail', sim: 'ok', audio: 'ok' } },
    { checks: { touch: 'fail', wifi: 'fail', camera: 'ok', audio: 'ok' } },
  ],
  [
    'two discounts, of which only one can be given',
    { discount: { percent: 10, amount: 0 } },
    { discount: { percent: 0, amount: 300 } },
    { discount: { percent: 10, amount: 0 } },
  ],
  ['a blank against a text', { note: 'Urgent ' }, { note: 'Lundi' }, { note: 'Lundi' }],
  [
    'two fields of one line, and another line',
    { fees: [{ ...taxi, amount: 500 }, box] },
    {
      fees: [
        { ...taxi, label: 'Yassir' },
        { ...box, amount: 0 },
      ],
    },
    {
      fees: [
        { ...taxi, label: 'Yassir', amount: 500 },
        { ...box, amount: 0 },
      ],
    },
  ],
  [
    'lines that both have added',
    { fees: [taxi, box, { label: 'Film' }] },
    { fees: [taxi, { id: 'sim', label: 'SIM' }, box] },
    { fees: [taxi, { id: 'sim', label: 'SIM' }, box, { label: 'Film' }] },
  ],
  [
    'lines that each has taken out',
    { fees: [{ ...box, amount: 200 }] },
    { fees: [{ ...taxi, amount: 500 }] },
    { fees: [] },
  ],
])('merges %s', (_, mine, theirs, merged) => {
  // Both sides must be whole records: a field absent from `mine` would count as changed to
  // undefined, and win.
  const result = mergeChanges(before, { ...before, ...mine }, { ...before, ...theirs });
  expect(result).toEqual({ ...before, ...merged });
});

const dearer = { ...taxi, amount: 500 };

it.each<[string, readonly Fee[], readonly Fee[], boolean]>([
  ['a line that I have changed', [dearer, box], [box], true],
  ['a line that I have not touched', [dearer, box], [taxi], false],
  ['a line that I have taken out, too', [box], [{ ...box, amount: 0 }], false],
])('tells whether others have taken out %s', (_, mine, theirs, isLost) => {
  // The lists lie two levels deep, so `losesChanges` has to match the device by its `id` before it
  // reaches the fees.
  const repair = (fees: readonly Fee[]) => ({ devices: [{ id: 'phone', fees }] });
  expect(losesChanges(repair([taxi, box]), repair(mine), repair(theirs))).toBe(isLost);
});
