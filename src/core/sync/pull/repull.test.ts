/*
 * Runs repullTables on a test database against a fake server that sends one case a page, then
 * reads back the tables and the sync state. The names under 'reshape_tables' decide what is
 * fetched, so they have to be written before the helper is called. Rows that the fake server
 * leaves out count as gone there, and go here too unless something on the device protects them.
 */
import { expect, it } from 'vitest';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { SyncApi } from '../sync-api.ts';
import type { PullPage } from '../sync-messages.ts';
import { readState, writeState } from '../sync-state.ts';
import { testWriter } from '../test-writer.ts';
import { repullTables } from './repull.ts';
import { reshapeSettledTables } from './reshape-tables.ts';

const time = '2026-03-01T10:00:00Z';
const repair = { receivedAt: 1, statusChangedAt: 1, currency: 'DZD', customerId: 'c' };

/** Fetches the repairs again. The server sends the given ones, one a page. */
async function repullCases(
  { db }: ReturnType<typeof testWriter>,
  sent: readonly string[],
  asked: unknown[] = [],
  meanwhile?: () => Promise<unknown>,
) {
  // The cursor is an index into the given ids, as text. With two ids, the first call falls back to
  // '0' and answers '1' with more to come; the second answers '2', and as 2 < 2 is false, the
  // fetching ends.
  const pull = async (cursor = '0', tables?: readonly string[]): Promise<PullPage> => {
    asked.push(tables);
    const row = {
      id: sent[Number(cursor)]!,
      tenant_id: 'shop',
      created_at: time,
      updated_at: time,
      sync_version: 1,
    };
    const values = { reference: 'new', tracking_token: row.id, currency: 'DZD', customer_id: 'c' };
    const times = { received_at: time, status_changed_at: time };
    const next = Number(cursor) + 1;
    const changes = { cases: [{ ...row, ...values, ...times }] };
    const rest = { tombstones: {}, evictions: {}, issuesCount: 0 };
    return { changes, ...rest, nextCursor: String(next), hasMore: next < sent.length };
  };
  const api = { pull } as Partial<SyncApi> as SyncApi;
  await repullTables({ database: db, api, now: () => 1, meanwhile });
  return asked;
}

it('lets others send what waits before each further page, and nothing after the last', async () => {
  const shop = testWriter();
  await writeState(shop.db, 'reshape_tables', 'cases');
  const done: unknown[] = [];
  // Requests and sends go into the same array, so their order is checked too.
  await repullCases(shop, ['first', 'second'], done, async () => done.push('sent'));
  expect(done).toEqual([['cases'], 'sent', ['cases']]);
});

it('keeps what the server still sends and what it does not have yet', async () => {
  const shop = testWriter();
  const { db, writer } = shop;
  const add = (id: string, values = {}) =>
    writer.transaction(async (tx) => {
      const row = { ...repair, reference: id, trackingToken: id, ...values };
      // Were these rows queued in the outbox, 'gone' would count as unsent and would not be
      // removed.
      await tx.asServerData().create(cases, row, { id });
      await tx.asServerData().create(caseNotes, { caseId: id, body: id });
    });
  for (const id of ['seen', 'gone', 'changed']) await add(id);
  await add('sample', { isDemo: true });
  // This change goes through the outbox, and its waiting operation keeps the row although the
  // server does not send it.
  await writer.update(cases, 'changed', { intakeNotes: 'not sent yet' });
  await writer.update(cases, 'seen', { intakeNotes: 'refused' });
  const refused = sql`UPDATE ${outboxOps} SET state = 'conflict', server_record = '{"status":"pending","cost_total":5}'`;
  await db.run(sql`${refused} WHERE entity_id = 'seen'`);
  // No synced table has the second name, so it is not asked for. It outlasts the first run, which
  // takes off only the names it fetched.
  await writeState(db, 'reshape_tables', 'cases,unheard_of');

  expect(await repullCases(shop, ['seen', 'other'])).toEqual([['cases'], ['cases']]);
  const left = await db.all(sql`SELECT * FROM ${cases} ORDER BY id`, cases);
  expect(left.map(({ id }) => id)).toEqual(['changed', 'other', 'sample', 'seen']);
  const notes = await db.all(sql`SELECT * FROM ${caseNotes} ORDER BY body`, caseNotes);
  // The note of 'gone' left with its case, though only the cases were marked.
  expect(notes.map(({ body }) => body)).toEqual(['changed', 'sample', 'seen']);
  expect(await readState(db, 'reshape_tables')).toBe('unheard_of');
  // Only the status is kept, as the member's rights were different then.
  const operations = await db.all(sql`SELECT * FROM ${outboxOps} WHERE state = 'conflict'`, outboxOps);
  expect(operations.map(({ serverRecord }) => serverRecord)).toEqual(['{"status":"pending"}']);

  // Only the unknown name is left now. This run clears it without a request, so it needs no ids to
  // send.
  expect(await repullCases(shop, [])).toEqual([]);
  expect(await readState(db, 'reshape_tables')).toBeUndefined();
});

it('lets go of what it kept for a refused change, once somebody has settled that', async () => {
  const shop = testWriter();
  const { db, writer } = shop;
  await writer.transaction((tx) =>
    tx.asServerData().create(cases, { ...repair, reference: 'r', trackingToken: 't' }, { id: 'theirs' }),
  );
  await writer.update(cases, 'theirs', { intakeNotes: 'refused' });
  const markAs = (state: string) => db.run(sql`UPDATE ${outboxOps} SET state = ${state}`);
  const isHere = async () => (await countRows(db, sql`${cases} WHERE id = 'theirs'`)) > 0;
  await markAs('conflict');
  await writeState(db, 'reshape_tables', 'cases');
  // The refused change protects the row, and its table is noted under 'reshape_once_settled'.
  await repullCases(shop, ['other']);
  expect(await isHere()).toBe(true);

  await markAs('resolved');
  // Moves the noted table back to 'reshape_tables'. Without that mark the next run would return
  // before it fetches or removes anything.
  await reshapeSettledTables(db);
  await repullCases(shop, ['other']);
  expect(await isHere()).toBe(false);
  expect(await readState(db, 'reshape_once_settled')).toBeUndefined();
});
