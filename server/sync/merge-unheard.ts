import { readJson } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import { mergeValue } from '#core/data/merge-changes.ts';
import { isPlain, sameValue } from '#core/data/same-value.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { PushOperation } from './operation.ts';

type Values = Readonly<Record<string, SqlValue>>;

interface Edit {
  readonly table: SyncedTable;
  /** The row as it stands now. */
  readonly row: SyncedRow;
  /** The values that the device wants to write. */
  readonly values: Values;
  /** Whether another device has changed a field later. */
  readonly isOutdated: (field: string) => boolean;
}

/**
 * Merges lists and functional checks that were changed on two devices at the same time, entry by entry. If two members each
 * add a fee to a repair, both fees stay, and a removed entry stays removed.
 */
export function mergeUnheard(
  { meta, base_version: knownVersion }: PushOperation,
  { table, row, values, isOutdated }: Edit,
): Values {
  const before = objectOf(meta?.before);
  const isHeard = row.syncVersion <= (knownVersion ?? 0);
  const merged: Record<string, SqlValue> = {};
  for (const [field, said] of Object.entries(values)) {
    const column = table.columns[field]!;
    if (column.kind !== 'json') continue;
    const stored = [said, (row as unknown as Values)[field]].map((text) => readJson(text as string | null));
    const empty = stored.some(isPlain) ? {} : [];
    const [mine, theirs] = stored.map((value) => value ?? empty);
    // Older versions of the app do not tell what the list was. Then no entry is lost that they may not have known.
    const known = before[sqlName(field, column)] ?? (isHeard ? theirs : empty);
    const list = isOutdated(field) ? mergeValue(known, theirs, mine) : mergeValue(known, mine, theirs);
    merged[field] = sameValue(list, empty) && column.nullable ? null : JSON.stringify(list);
  }
  return merged;
}
