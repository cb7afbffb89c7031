/*
 * Evaluates codeEndsAt for a repair that was reopened for one of its two devices. The expression
 * refers to the aliases i and c, so the query has to use the same ones.
 */
import { expect, it } from 'vitest';
import { integer, nullable, string } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { DAY } from '#core/time/durations.ts';
import { codeEndsAt } from './code-lifetime.ts';

it('keeps the code of a phone that came back, and deletes that of the tablet that stayed at home', async () => {
  const db = testDatabase();
  const device = { caseId: 'c', cycle: 1, returnedAt: 5 * DAY };
  await db.batch([
    someRow(cases, { id: 'c', status: 'in_progress', currentCycle: 2, statusChangedAt: 20 * DAY }),
    someRow(caseItems, { ...device, id: 'phone', itemIndex: 1 }),
    someRow(caseItems, { ...device, id: 'tablet', itemIndex: 2 }),
    someRow(caseItems, {
      id: 'phone again',
      caseId: 'c',
      cycle: 2,
      itemIndex: 1,
      reopenedFromItemId: 'phone',
    }),
  ]);
  const ends = sql`SELECT i.id, ${codeEndsAt} AS ends_at FROM ${caseItems} i JOIN ${cases} c ON c.id = i.case_id ORDER BY i.id`;
  // The tablet counts from its own return: day 5 plus 30 gives day 35, although the repair changed
  // its status on day 20. The phone has a successor row and its repair is open, so no date applies
  // and the sum is null.
  expect(await db.all(ends, { id: string(), endsAt: nullable(integer()) })).toEqual([
    { id: 'phone', endsAt: null },
    { id: 'phone again', endsAt: null },
    { id: 'tablet', endsAt: 35 * DAY },
  ]);
});
