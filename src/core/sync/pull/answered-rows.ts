import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import { readStanding } from '../row-standing.ts';
import type { WireRow } from '../wire.ts';
import { readHidden } from './hidden-values.ts';
import { PulledRows } from './pulled-rows.ts';

/**
 * Stores rows from the server's answer to a call, before the next pull brings the same. Values that were changed here and not
 * sent yet stay. For rows that are already on this device some of the values are enough; with `onlyKnown` all other rows are
 * ignored.
 *
 *     await storeAnsweredRows(tx, parts, [required(answer, 'data', 'object')]);
 *     await storeAnsweredRows(tx, cases, [{ id, balance: 0 }], { onlyKnown: true });
 */
export async function storeAnsweredRows(
  tx: Transaction,
  table: SyncedTable,
  rows: readonly object[],
  { onlyKnown = false } = {},
): Promise<void> {
  const pulled = new PulledRows(table, await readHidden(tx));
  for (const row of rows as readonly WireRow[]) {
    const id = String(row.id);
    const isKnown = (await readStanding(tx, table, sql`id = ${id}`)) !== undefined;
    if (!isKnown && onlyKnown) continue;
    const unsent = (await pendingLocalFields(tx, id)).get(id);
    const news = Object.fromEntries(Object.entries(row).filter(([name]) => !unsent?.has(name)));
    const statement = isKnown ? pulled.change(id, news) : pulled.store(row);
    if (statement) await tx.run(statement);
  }
}
