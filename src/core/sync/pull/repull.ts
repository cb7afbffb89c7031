import { uuid } from '#core/db/column.ts';
import type { Database, Reader, Transaction } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type SyncedTable } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { troubledStates } from '../outbox.ts';
import type { SyncApi } from '../sync-api.ts';
import { readNames, writeNames } from '../sync-state.ts';
import { applyPage } from './apply-page.ts';
import { evictRows } from './evict-rows.ts';
import { forgetServerRows } from './hide-values.ts';
import type { SkippedRow } from './pull-issues.ts';
import { readReshapeTables } from './reshape-tables.ts';
import { unsentRows } from './unsent-rows.ts';

const IDS_AT_ONCE = 5000;

export interface RepullContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly now: () => number;
  readonly skipped?: ((row: SkippedRow) => void) | undefined;
  /**
   * Called before each further page, as the whole may take long. What it sends comes back with a later page. After the last
   * one nothing may be sent: the row would be taken for one that the server no longer has.
   */
  readonly meanwhile?: () => Promise<unknown>;
}

/**
 * Fetches the marked tables from the start, and removes rows that the server no longer sends. Work that it does not have yet
 * stays.
 */
export async function repullTables({ database, api, now, skipped, meanwhile }: RepullContext): Promise<void> {
  const marked = await readReshapeTables(database);
  const tables = syncedTables.filter(({ name }) => marked.includes(name));
  if (tables.length === 0) {
    if (marked.length > 0) await writeNames(database, 'reshape_tables', []);
    return;
  }
  const names = tables.map(({ name }) => name);
  const seen = new Set<unknown>();
  let cursor: string | undefined;
  let more = true;
  while (more) {
    const page = await api.pull(cursor, names);
    await database.transaction(
      async (tx) => applyPage(tx, page, { now: now(), protectedIds: await protectedRows(tx), skipped }),
      { moreFollows: true },
    );
    for (const name of names) {
      for (const { id } of [...(page.changes[name] ?? []), ...(page.tombstones[name] ?? [])]) seen.add(id);
    }
    cursor = page.nextCursor;
    more = page.hasMore;
    if (more) await meanwhile?.();
  }
  await database.transaction(async (tx) => {
    const gone: Record<string, string[]> = {};
    for (const table of tables) gone[table.name] = await missingRows(tx, table, seen);
    await evictRows(tx, gone, await protectedRows(tx));
    await noteKeptTables(tx, gone);
    await tx.run(forgetServerRows(names));
    const left = (await readReshapeTables(tx)).filter((name) => !names.includes(name));
    await writeNames(tx, 'reshape_tables', left);
  });
}

/** Notes the tables in which only a refused change keeps a row here: the server does not send it any more. */
async function noteKeptTables(
  tx: Transaction,
  gone: Readonly<Record<string, readonly string[]>>,
): Promise<void> {
  const troubled = sql`SELECT DISTINCT entity, entity_id FROM ${outboxOps} WHERE state IN ${troubledStates}`;
  const rows = await tx.all(troubled, pick(outboxOps, 'entity', 'entityId'));
  const kept = rows.filter(({ entity, entityId }) => gone[entity]?.includes(entityId));
  if (kept.length === 0) return;
  const known = await readNames(tx, 'reshape_once_settled');
  await writeNames(tx, 'reshape_once_settled', [...known, ...kept.map(({ entity }) => entity)]);
}

async function protectedRows(read: Reader): Promise<ReadonlySet<string>> {
  const rows = await read.all(unsentRows, { id: uuid() });
  return new Set(rows.map(({ id }) => id));
}

/** The rows of a table that the server did not send. Ids are read in portions, as one large answer would freeze the page. */
async function missingRows(read: Reader, table: SyncedTable, sent: ReadonlySet<unknown>): Promise<string[]> {
  const missing: string[] = [];
  for (let last = ''; ; ) {
    const here = await read.all(
      sql`SELECT id FROM ${table} WHERE id > ${last} ORDER BY id LIMIT ${IDS_AT_ONCE}`,
      {
        id: uuid(),
      },
    );
    missing.push(...here.map(({ id }) => id).filter((id) => !sent.has(id)));
    if (here.length < IDS_AT_ONCE) return missing;
    last = here.at(-1)!.id;
  }
}
