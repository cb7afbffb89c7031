import { sqlTypes } from '#core/db/column.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';

/** Values for columns that the server works out and a new row cannot do without. */
export function toBeComputed({ columns }: SyncedTable, madeAt: number): Record<string, SqlValue> {
  const missing = Object.entries(columns).filter(
    ([, { policy, nullable, default: preset }]) =>
      policy === 'serverComputed' && !nullable && preset === undefined,
  );
  return Object.fromEntries(
    missing.map(([field, { kind }]) => [
      field,
      kind === 'timestamp' ? madeAt : sqlTypes[kind] === 'TEXT' ? '' : 0,
    ]),
  );
}
