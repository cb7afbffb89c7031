/*
 * Checks which target statuses a mixed selection of repairs offers, and that moving several
 * reports one outcome per repair, in the order given. The first test needs only plain objects; the
 * second writes through a test writer.
 */
import { expect, it } from 'vitest';
import { RowMissing } from '#core/db/row-missing.ts';
import { cases } from '#core/db/tables/cases.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { moveSeveral, targetsOfSeveral } from './move-several.ts';

const at = (...statuses: ('pending' | 'inspected' | 'quote_accepted' | 'in_progress' | 'completed')[]) =>
  statuses.map((status, index) => ({ id: `${index}`, status }));

it.each([
  [at('quote_accepted', 'in_progress'), ['in_progress', 'waiting_parts', 'completed']],
  [at('pending', 'inspected'), []],
  [at('completed'), ['ready_for_pickup']],
])('offers what needs no dialog', (repairs, expected) => {
  expect(targetsOfSeveral(repairs)).toEqual(expected);
});

it('moves those that it can, and tells how it went with each', async () => {
  const { writer } = testWriter();
  const repair = { customerId: 'c', statusChangedAt: 1, receivedAt: 1, currency: 'DZD', trackingToken: 't' };
  const id = await writer.create(cases, { ...repair, reference: 'MNT-1', status: 'in_progress' });
  const outcomes: unknown[] = [];
  // `gone` has no row, but its given status allows the move, so it fails only inside the
  // transaction. `new` is turned down by its given status alone, before any transaction. The last
  // one shows that the loop goes on after both.
  await moveSeveral(writer, {
    repairs: [
      { id: 'gone', status: 'in_progress' },
      { id: 'new', status: 'pending' },
      { id, status: 'in_progress' },
    ],
    to: 'completed',
    moved: (_, outcome) => outcomes.push(outcome),
  });
  expect(outcomes).toEqual([{ error: expect.any(RowMissing) }, 'notAllowed', 'ok']);
});
