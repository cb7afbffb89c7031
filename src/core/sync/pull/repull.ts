import { uuid } from '#core/db/column.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { joined, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { unsyncedStates } from '../outbox.ts';
import type { SyncApi } from '../sync-api.ts';
import { applyPage } from './apply-page.ts';
import { evictRows } from './evict-rows.ts';
import type { SkippedRow } from './pull-issues.ts';
import { readReshapeTables, writeReshapeTables } from './reshape-tables.ts';

interface RepullContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly now: () => number;
  readonly skipped?: ((row: SkippedRow) => void) | undefined;
}

/**
 * Fetches the marked tables from the start, and removes the rows that the server no longer sends. Work that it does not
 * have yet stays.
 */
export async function repullTables({ database, api, now, skipped }: RepullContext): Promise<void> {
  const marked = await readReshapeTables(database);
  const tables = syncedTables.filter(({ name }) => marked.includes(name));
  if (tables.length === 0) {
    if (marked.length > 0) await writeReshapeTables(database, []);
    return;
  }
  const names = tables.map(({ name }) => name);
  const seen = new Set<unknown>();
  let cursor: string | undefined;
  let more = true;
  while (more) {
    const page = await api.pull(cursor, names);
    await database.transaction(async (tx) => {
      await applyPage(tx, page, {
        now: now(),
        protectedIds: await unsentRows(tx),
        ...(skipped && { skipped }),
      });
    });
    for (const name of names) {
      for (const { id } of [...(page.changes[name] ?? []), ...(page.tombstones[name] ?? [])]) seen.add(id);
    }
    cursor = page.nextCursor;
    more = page.hasMore;
  }
  await database.transaction(async (tx) => {
    const gone: Record<string, string[]> = {};
    for (const table of tables) {
      const here = await tx.all(sql`SELECT id FROM ${table}`, { id: uuid() });
      gone[table.name] = here.map(({ id }) => id).filter((id) => !seen.has(id));
    }
    await evictRows(tx, gone, await unsentRows(tx));
    const left = (await readReshapeTables(tx)).filter((name) => !names.includes(name));
    await writeReshapeTables(tx, left);
  });
}

/** Rows that only this device has: unanswered changes, files still to be sent, and the sample repairs. */
async function unsentRows(read: Reader): Promise<ReadonlySet<string>> {
  const samples = sql`SELECT id FROM ${cases} WHERE is_demo = 1`;
  const partsOfSamples = syncedTables.flatMap((table) =>
    typeof table.sync.scope === 'object' && table.sync.scope.parent === cases.name
      ? [sql`SELECT id FROM ${table} WHERE case_id IN (${samples})`]
      : [],
  );
  const rows = await read.all(
    sql`SELECT entity_id AS id FROM ${outboxOps} WHERE state IN ${unsyncedStates}
        UNION SELECT id FROM ${attachments} WHERE upload_status = 'pending_upload'
        UNION ${joined([samples, ...partsOfSamples], ' UNION ')}`,
    { id: uuid() },
  );
  return new Set(rows.map(({ id }) => id));
}
