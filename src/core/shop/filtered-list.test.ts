/*
 * Reads two lists made by `filteredList` over the numbers 1 to 9, which the SQL produces itself,
 * so no table has to be filled. The tests set states in a container and compare what the lists'
 * providers give afterwards. The first list goes through changes of limit, filter and member; the
 * second has a condition that depends on the time, and counts its queries.
 */
import { expect, it } from 'vitest';
import { type AuthSession, currentSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { integer } from '#core/db/column.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { nowProvider } from '#core/time/now.ts';
import { filteredList } from './filtered-list.ts';

const member = state('member', () => 'amel');
/**
 * A row produces the next one only while its id is below 9, so the recursion ends there. The
 * parentheses let the whole query stand after FROM like a table.
 */
const numbers = (where: Sql) =>
  sql`(WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n WHERE id < 9) SELECT id FROM n WHERE ${where})`;
const list = filteredList('numbers', {
  owner: member,
  unfiltered: { search: '', from: 1 },
  where: (_, { from }) => sql`id >= ${from}`,
  // A page passes 3 here, then 6; `everyRow` passes -1, which SQLite takes as no limit.
  rows: (read, where, limit) =>
    read.all(sql`SELECT id FROM ${numbers(where)} LIMIT ${limit}`, { id: integer() }),
  totals: async (read, where) => ({
    count: (await read.all(sql`SELECT id FROM ${numbers(where)}`, { id: integer() })).length,
  }),
  pageSize: 3,
  keepsFilter: true,
});

it('lists a page of what passes the filter, counts all of it, and begins anew for another filter or member', async () => {
  const container = new Container([
    override(appDatabaseProvider, testDatabase),
    override(currentSessionProvider, (ref) => {
      // The filter starts again when the ids in the session change, not when `owner` does, so the
      // session has to follow `member` as well.
      const id = ref.watch(member);
      return { user: { id }, tenant: { id: 'shop' } } as AuthSession;
    }),
  ]);
  const shown = async () => {
    const [rows, totals, every] = await Promise.all(
      [list.rows, list.totals, list.everyRow].map((provider) => container.load<unknown>(provider)),
    );
    return [(rows as []).length, totals, (every as []).length];
  };
  container.set(list.filter, { search: '', from: 2 });
  // From 2 on there are eight numbers. The limit cuts only the page, not the totals or `everyRow`.
  expect(await shown()).toEqual([3, { count: 8 }, 8]);
  container.set(list.limit, (limit) => limit + list.pageSize);
  expect(await shown()).toEqual([6, { count: 8 }, 8]);
  container.set(list.filter, { search: '', from: 5 });
  // The limit had grown to 6, and the new filter alone puts it back to one page.
  expect(container.read(list.limit)).toBe(3);
  expect(await shown()).toEqual([3, { count: 5 }, 5]);
  container.set(member, 'karim');
  // For the new member the filter is `unfiltered` again, so all nine numbers pass.
  expect(await shown()).toEqual([3, { count: 9 }, 9]);
});

it('asks again as time goes by, where the filter depends on it', async () => {
  const time = state('time', () => 3);
  let asked = 0;
  const container = new Container([
    override(appDatabaseProvider, testDatabase),
    override(nowProvider, (ref) => ref.watch(time)),
  ]);
  const timed = filteredList('timed', {
    owner: member,
    unfiltered: { search: '', past: true },
    where: (_, { past }, now) => (past ? sql`id < ${now}` : sql`1`),
    rows: (read, where) => {
      asked++;
      return read.all(sql`SELECT id FROM ${numbers(where)}`, { id: integer() });
    },
    totals: async () => ({ count: 0 }),
  });
  // The listener keeps the rows live, so that they follow the time and the filter without being
  // loaded again by hand.
  container.listen(timed.rows, () => {});
  await expect.poll(() => container.read(timed.rows).data).toHaveLength(2);
  container.set(time, 6);
  await expect.poll(() => container.read(timed.rows).data).toHaveLength(5);
  container.set(timed.filter, { search: '', past: false });
  await expect.poll(() => container.read(timed.rows).data).toHaveLength(9);
  container.set(time, 7);
  container.read(timed.rows);
  // The queries were for time 3, time 6 and the new filter. At time 7 the condition is still `1`,
  // so nothing is asked a fourth time.
  expect(asked).toBe(3);
});
