import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { SqlError } from '#platform/sql-engine.ts';
import { type PendingFields, pendingLocalFields } from '../pending-fields.ts';
import type { PullPage } from '../sync-messages.ts';
import type { WireRow } from '../wire.ts';
import { countUnsent } from './count-unsent.ts';
import { evictRows } from './evict-rows.ts';
import { forgetPeople } from './forget-people.ts';
import { readHidden } from './hidden-values.ts';
import { type PullIssues, type SkippedRow, watchIssues } from './pull-issues.ts';
import { PulledRows } from './pulled-rows.ts';

/** With more rows in one go the page would freeze for a noticeable moment. */
const AT_A_STRETCH = 200;

interface Options {
  readonly now: number;
  /** Rows to keep even if the page evicts them: the server does not have this work yet. */
  readonly protectedIds?: ReadonlySet<string>;
  readonly skipped?: (row: SkippedRow) => void;
}

/**
 * Brings the local rows in line with a page from the server. Values that were changed here and not answered yet stay, and
 * the figures go on counting what the server has not heard of. A row that cannot be stored is noted and skipped, so that it does
 * not hold up the others.
 */
export async function applyPage(
  tx: Transaction,
  page: Pick<PullPage, 'changes' | 'tombstones' | 'evictions' | 'me'>,
  options: Options,
): Promise<void> {
  const [isHidden, pending, withUnsent, issues] = await Promise.all([
    readHidden(tx, page.me),
    pendingLocalFields(tx),
    countUnsent(tx),
    watchIssues(tx, options.now, options.skipped),
  ]);
  for (const table of syncedTables) {
    const rows = page.changes[table.name] ?? [];
    const tombstones = page.tombstones[table.name] ?? [];
    if (rows.length + tombstones.length === 0) continue;
    const pulled = new PulledRows(table, isHidden);
    const here = await presentAmong(tx, table, rows, pending);
    await storeEach(tx, issues, {
      table,
      kind: 'row',
      rows,
      store: (row) => storeChange(pulled, withUnsent(row), pending, here),
    });
    await storeEach(tx, issues, {
      table,
      kind: 'tombstone',
      rows: tombstones,
      store: (row) => pulled.bury(row),
    });
  }
  await issues.save();
  await forgetPeople(tx, page);
  await evictRows(tx, page.evictions, options.protectedIds ?? new Set());
}

function storeChange(
  pulled: PulledRows,
  row: WireRow,
  pending: PendingFields,
  here: ReadonlySet<string>,
): Sql | undefined {
  const id = String(row.id);
  const fields = pending.get(id);
  if (!fields || !here.has(id)) return pulled.store(row);
  return pulled.change(id, Object.fromEntries(Object.entries(row).filter(([name]) => !fields.has(name))));
}

interface Storing {
  readonly table: SyncedTable;
  readonly kind: 'row' | 'tombstone';
  readonly rows: readonly WireRow[];
  /** The statement that stores a row, or none if there is nothing to write. */
  readonly store: (row: WireRow) => Sql | undefined;
}

/** Prepares the next rows while the database writes the last ones. */
async function storeEach(tx: Transaction, issues: PullIssues, storing: Storing): Promise<void> {
  let written: Promise<void> | undefined;
  for (let start = 0; start < storing.rows.length; start += AT_A_STRETCH) {
    const rows = storing.rows.slice(start, start + AT_A_STRETCH);
    const next = storeTogether(tx, issues, { ...storing, rows });
    // If writing the last rows fails, this promise is never awaited: its error must not count as unhandled.
    next.catch(() => {});
    await written;
    written = next;
  }
  await written;
}

/** Stores these rows in one call. If the database refuses one, each is stored on its own to find out which. */
async function storeTogether(
  tx: Transaction,
  issues: PullIssues,
  { table, kind, rows, store }: Storing,
): Promise<void> {
  const ready: { row: WireRow; statements: Sql[] }[] = [];
  for (const row of rows) {
    try {
      const statement = store(row);
      ready.push({ row, statements: statement ? [statement] : [] });
    } catch (error) {
      issues.failed(table, row, kind, error);
    }
  }
  try {
    await tx.batch(ready.flatMap(({ statements }) => statements));
    for (const { row } of ready) issues.stored(table, row);
  } catch {
    for (const { row, statements } of ready) {
      try {
        await tx.batch(statements);
        issues.stored(table, row);
      } catch (error) {
        // Only the database's own errors are the row's fault, not a full disk or a lost host.
        if (!(error instanceof SqlError)) throw error;
        issues.failed(table, row, kind, error);
      }
    }
  }
}

async function presentAmong(
  tx: Transaction,
  table: SyncedTable,
  rows: readonly WireRow[],
  pending: PendingFields,
): Promise<ReadonlySet<string>> {
  const ids = rows.map((row) => String(row.id)).filter((id) => pending.has(id));
  if (ids.length === 0) return new Set();
  const present = await tx.all(sql`SELECT id FROM ${table} WHERE id IN ${ids}`, { id: uuid() });
  return new Set(present.map(({ id }) => id));
}
