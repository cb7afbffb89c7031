import { sameValue } from '#core/data/same-value.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { decodeValue, isUntold, sharedColumns } from '../wire.ts';
import { isKeptBySync } from '../writable.ts';
import type { ToldChange } from './asked.ts';

type Values = Readonly<Record<string, SqlValue>>;

interface Accepted {
  /** The new values as they are stored, by field. */
  readonly values: Values;
  /** The columns that a device cannot set: figures of the server, and values that are fixed once the row is there. */
  readonly refused: readonly string[];
}

/** Splits the values of a change into those that a device may set, and those that it may not. */
export function acceptedValues(
  table: SyncedTable,
  { op, changes }: Pick<ToldChange, 'op' | 'changes'>,
): Accepted {
  const values: Record<string, SqlValue> = {};
  const refused: string[] = [];
  const shared = sharedColumns(table);
  for (const [field, column] of Object.entries(table.columns)) {
    const name = sqlName(field, column);
    const value = changes[name];
    if (value === undefined || isUntold(column, value) || !shared.has(name)) continue;
    const policy = column.policy ?? table.sync.policy;
    const isFixed = policy === 'serverComputed' || (op !== 'create' && policy === 'immutable');
    if (isFixed || isKeptBySync(field)) refused.push(name);
    else values[field] = decodeValue(name, column, value);
  }
  return { values, refused };
}

/** The values that differ from the server's row, or for a new row from the columns' defaults. */
export function newValues(
  table: SyncedTable,
  operation: Pick<ToldChange, 'op' | 'changes'>,
  stored: object | undefined,
): Values {
  const known = stored as Values | undefined;
  const isNews = ([field, value]: [string, SqlValue]) => {
    if (known && field in known) return !sameValue(value, known[field]);
    return operation.op !== 'create' || !sameValue(value, table.columns[field]!.default ?? null);
  };
  return Object.fromEntries(Object.entries(acceptedValues(table, operation).values).filter(isNews));
}
