import { objectOf } from '#core/data/json-values.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { wireValues } from '#core/sync/wire.ts';
import { Conflict } from './conflict.ts';
import type { PushOperation } from './operation.ts';

/** Takes no decision on something that stands otherwise by now than its author saw it. */
export function refuseChanged(table: SyncedTable, { meta }: PushOperation, row: SyncedRow): void {
  const standing = wireValues(table, row);
  const isChanged = Object.entries(objectOf(meta?.seen)).some(
    ([name, seen]) => name in standing && !sameValue(seen, standing[name]),
  );
  if (isChanged) throw new Conflict('version_conflict');
}
