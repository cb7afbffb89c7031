/*
 * Sends a shop's rows to the server page by page, out of one snapshot of the database. sendRows
 * announces how many rows each table has, sends the pages that pagesOf reads, and then completes
 * the upload; the id from the first call is part of the later paths, so the order is fixed. The
 * ids of refused rows go back to uploadShop, which marks the other waiting operations as applied.
 */
import type { ApiClient } from '#core/api/api-client.ts';
import { unhurried } from '#core/api/api-request.ts';
import { url } from '#core/api/url.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { objectsOf } from '#core/data/json-values.ts';
import type { Database, Snapshot } from '#core/db/database.ts';
import { sampleExclusionClause, sampleRowIds } from '#core/db/sample-rows.ts';
import { Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { unansweredStates } from '../outbox.ts';
import { encodeValue, type Json, sharedColumns } from '../wire.ts';
import { firstUploadTables } from './first-upload-tables.ts';

export interface FirstUploadProgress {
  /** Rows sent so far, of all tables. */
  readonly done: number;
  readonly total: number;
  /** The table that is being sent. */
  readonly table: string | undefined;
}

export interface FirstUploadResult {
  /** Rows that the server did not take. */
  readonly refused: number;
}

interface Upload {
  readonly database: Database;
  readonly api: ApiClient;
  readonly show: (progress: FirstUploadProgress) => void;
}

const MOST_ROWS = 500;

/**
 * Uploads a shop that has existed on this device alone, as it is at this moment. The server takes all of it or nothing: after
 * a failure the upload starts again.
 */
export async function uploadShop({ database, api, show }: Upload): Promise<FirstUploadResult> {
  // The waiting operations come from the same snapshot as the rows. One that is added during the
  // upload is therefore not among them, and keeps its state.
  const { refused, waiting } = await database.snapshot(async (read) => {
    const waiting = await read.all(
      sql`SELECT * FROM ${outboxOps} WHERE state IN ${unansweredStates}`,
      outboxOps,
    );
    return { refused: await sendRows(read, api, show), waiting };
  });
  // The operations that were waiting have arrived with their rows, unless somebody changed the row meanwhile or the server
  // refused it.
  const stayed = new Set(refused);
  const sent = waiting.filter(({ entityId }) => !stayed.has(entityId));
  // An operation that took in a further change during the upload no longer equals the text read in
  // the snapshot. It is left as it is, because its row went up without that change.
  await database.batch(
    sent.map(
      ({ opId, changes }) =>
        sql`UPDATE ${outboxOps} SET state = 'applied' WHERE op_id = ${opId} AND changes = ${changes}`,
    ),
  );
  return { refused: refused.length };
}

/** Returns the ids of the rows that the server refused. */
async function sendRows(read: Snapshot, api: ApiClient, show: Upload['show']): Promise<readonly unknown[]> {
  const samples = await sampleRowIds(read);
  const expected: Record<string, number> = {};
  for (const table of firstUploadTables) {
    // The count uses the same condition and snapshot as the pages below, so the number announced
    // is the number sent.
    const kept = sampleExclusionClause(samples, table);
    const counted = await read.stored(sql`SELECT count(*) FROM ${table} WHERE ${kept}`);
    expected[table.name] = Number(counted.rows[0]?.[0]);
  }
  const call = <Answer>(path: string, body: object, read: (answer: unknown) => Answer) =>
    api.call({ method: 'POST', path, body, ...unhurried, read });
  const { id, pageSize } = await call('/api/v1/sync/upload/start', { expected }, readStart);
  const total = Object.values(expected).reduce((sum, count) => sum + count, 0);
  const refused: unknown[] = [];
  let done = 0;
  show({ done, total, table: firstUploadTables[0]?.name });
  for (const table of firstUploadTables) {
    const kept = sampleExclusionClause(samples, table);
    for await (const rows of pagesOf(read, table, kept, pageSize)) {
      const path = url`/api/v1/sync/upload/${id}/rows`;
      const results = await call(path, { tables: { [table.name]: rows } }, readResults);
      // Results are matched to rows by position: a rejection at index 2 means the third row of
      // this page.
      for (const [index, { outcome }] of objectsOf(results[table.name]).entries()) {
        if (outcome === 'rejected') refused.push(rows[index]?.id);
      }
      // Refused rows count as well, so that `done` reaches `total` at the end.
      done += rows.length;
      show({ done, total, table: table.name });
    }
  }
  await call(url`/api/v1/sync/upload/${id}/complete`, {}, readEnd);
  return refused;
}

function readStart(value: unknown) {
  const answer = asObject(value);
  // The server may ask for smaller pages but not for larger ones: 200 stays 200, 900 becomes 500,
  // and no number gives 500. A 0 becomes 1, since a page without rows would end each table before
  // anything was sent.
  const most = Math.trunc(optional(answer, 'max_rows', 'number') ?? MOST_ROWS);
  return { id: required(answer, 'upload_id', 'text'), pageSize: Math.min(Math.max(most, 1), MOST_ROWS) };
}

const readResults = (answer: unknown) => required(asObject(answer), 'results', 'object');

/**
 * An answer without a body is accepted too. One with a body must hold a report, or the upload
 * counts as failed.
 */
const readEnd = (answer: unknown) => answer === undefined || required(asObject(answer), 'report', 'object');

async function* pagesOf(
  read: Snapshot,
  table: SyncedTable,
  kept: Sql,
  pageSize: number,
): AsyncGenerator<Record<string, Json>[]> {
  const columns = [...sharedColumns(table)];
  const names = new Sql(columns.map(([name]) => `"${name}"`).join(', '));
  // Each page begins after the last id of the one before. This relies on the order by id: without
  // it, rows could be skipped or sent twice.
  for (let last: SqlValue = ''; ; ) {
    const { rows } = await read.stored(
      sql`SELECT ${names} FROM ${table} WHERE id > ${last} AND ${kept} ORDER BY id LIMIT ${pageSize}`,
    );
    if (rows.length === 0) return;
    // The id is the first column.
    last = rows.at(-1)![0]!;
    // A stored row is a bare list of values in the order of `columns`, so names and values are
    // joined by index.
    yield rows.map((row) =>
      Object.fromEntries(
        columns.map(([name, column], index) => [name, encodeValue(column, row[index] ?? null)]),
      ),
    );
    // A short page is the last one, which saves a query. With 1000 rows and pages of 500 the
    // second page is full, and a third query that finds nothing ends the loop above.
    if (rows.length < pageSize) return;
  }
}
