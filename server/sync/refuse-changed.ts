/*
 * Guards a pushed decision by comparing the values that its author saw with those of the stored
 * row, and throws a conflict if any fact differs.
 */
import { objectOf } from '#core/data/json-values.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { changedFacts } from '#core/seen/changed-meanwhile.ts';
import { wireValues } from '#core/sync/wire.ts';
import { Conflict } from './conflict.ts';
import type { PushOperation } from './operation.ts';

/** Refuses a decision if the row has changed since its author saw it. */
export function refuseChanged(table: SyncedTable, { meta, changes }: PushOperation, row: SyncedRow): void {
  const standing = wireValues(table, row);
  // Names that the row does not have are dropped here.
  const seen = Object.entries(objectOf(meta?.seen)).filter(([name]) => name in standing);
  const changed = changedFacts(Object.fromEntries(seen), standing, { given: changes });
  if (changed.length > 0) throw new Conflict('version_conflict');
}
