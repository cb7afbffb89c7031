/*
 * Fills in column values that depend on the member's rights, for the tables marked for it. It asks
 * the server for just those columns, stores each page in its own transaction, and takes the marks
 * off after the last one. If a page fails, the marks stay, and the next call starts again from the
 * first page.
 */
import type { Database, Transaction } from '#core/db/database.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import type { SyncApi } from '../sync-api.ts';
import type { PullPage } from '../sync-messages.ts';
import { writeNames } from '../sync-state.ts';
import { readHidden } from './hidden-values.ts';
import { PulledRows } from './pulled-rows.ts';
import { readTablesToReveal, type Values, valuesWhere } from './values-of-rights.ts';

interface RevealContext {
  readonly database: Database;
  readonly api: SyncApi;
  /** Called before each further page, as the whole may take long. */
  readonly meanwhile?: () => Promise<unknown>;
}

/** Fetches the values that the member may see now, and none of the rest. */
export async function revealValues({ database, api, meanwhile }: RevealContext): Promise<void> {
  const marked = await readTablesToReveal(database);
  const values = valuesWhere(() => true).filter(({ table }) => marked.includes(table.name));
  const names = values.map(({ table }) => table.name);
  const columns = [...new Set(values.flatMap((one) => one.names))];
  let cursor: string | undefined;
  for (let more = names.length > 0; more; ) {
    const page = await api.pull(cursor, names, columns);
    await database.transaction((tx) => storeValues(tx, page, values), { moreFollows: true });
    cursor = page.nextCursor;
    more = page.hasMore;
    if (more) await meanwhile?.();
  }
  if (marked.length > 0) {
    // Read again, as names may have been added while the pages came in. Writing an empty list
    // would drop those.
    const left = (await readTablesToReveal(database)).filter((name) => !marked.includes(name));
    await writeNames(database, 'reveal_tables', left);
  }
}

async function storeValues(tx: Transaction, page: PullPage, values: readonly Values[]): Promise<void> {
  // PulledRows needs to know what is hidden, because it stores a 0 as null in some hidden columns.
  const [pending, isHidden] = await Promise.all([pendingLocalFields(tx), readHidden(tx, page.me)]);
  for (const { table, names } of values) {
    const pulled = new PulledRows(table, isHidden);
    const statements = (page.changes[table.name] ?? []).flatMap((row) => {
      const unsent = pending.get(String(row.id));
      // A value that the server left out, or that still waits to be sent from here, stays as it
      // is.
      const told = names.filter((name) => row[name] !== undefined && !unsent?.has(name));
      // Only updates are made, so a row that is not here is not created. One with nothing to
      // change adds no statement.
      return pulled.change(String(row.id), Object.fromEntries(told.map((name) => [name, row[name]!]))) ?? [];
    });
    await tx.batch(statements);
  }
}
