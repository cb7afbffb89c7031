import type { SyncedTable } from '#core/db/table.ts';
import { sqlName } from '#core/db/table.ts';
import { isKeptBySync } from '#core/sync/sync-writes.ts';
import { decodeValue, sharedColumns } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { PushOperation } from './operation.ts';

interface Accepted {
  /** The new values as they are stored, by field. */
  readonly values: Readonly<Record<string, SqlValue>>;
  /** The columns that a device cannot set: what the shop works out, and what is fixed once the row is there. */
  readonly refused: readonly string[];
}

/** What a device may say of a row. */
export function acceptedValues(
  table: SyncedTable,
  { op, changes }: Pick<PushOperation, 'op' | 'changes'>,
): Accepted {
  const values: Record<string, SqlValue> = {};
  const refused: string[] = [];
  const shared = sharedColumns(table);
  for (const [field, column] of Object.entries(table.columns)) {
    const name = sqlName(field, column);
    const value = changes[name];
    if (value === undefined || !shared.has(name)) continue;
    const policy = column.policy ?? table.sync.policy;
    const isFixed = policy === 'serverComputed' || (op !== 'create' && policy === 'immutable');
    if (isFixed || isKeptBySync(field)) refused.push(name);
    else values[field] = decodeValue(name, column, value);
  }
  return { values, refused };
}
