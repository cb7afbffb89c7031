/*
 * Goes through the timestamp columns of the synced tables and lists values outside the given span,
 * which is widened by WRONG_CLOCK_MS at both ends. Deleted rows are included.
 */
import { string, timestamp } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName } from '#core/db/table.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';

/** Rows that a wrong clock has dated before the shop began, or in the future. */
export async function misdatedRows(
  database: Database,
  { start, end }: { readonly start: number; readonly end: number },
): Promise<string[]> {
  const faults: string[] = [];
  for (const table of syncedTables) {
    for (const [field, column] of Object.entries(table.columns)) {
      // Columns marked as chosen are skipped, so their values may lie outside the span.
      if (column.kind !== 'timestamp' || column.isChosen) continue;
      // Wrapped in Sql so that the name becomes part of the query's text instead of a value.
      const time = new Sql(sqlName(field, column));
      // An empty timestamp matches neither comparison, so rows without a date are not reported.
      const wrong = await database.all(
        sql`SELECT id, ${time} AS at FROM ${table}
            WHERE ${time} < ${start - WRONG_CLOCK_MS} OR ${time} > ${end + WRONG_CLOCK_MS}`,
        { id: string(), at: timestamp() },
      );
      const dates = wrong.map(
        ({ id, at }) => `${table.name} ${id}: ${field} is ${new Date(at).toISOString()}`,
      );
      faults.push(...dates);
    }
  }
  return faults;
}
