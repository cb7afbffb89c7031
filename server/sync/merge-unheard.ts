import { readJson } from '#core/data/json.ts';
import { mergeValue } from '#core/data/merge-changes.ts';
import { boolean, integer, json } from '#core/db/column.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { columnTimes, operations } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

type Values = Readonly<Record<string, SqlValue>>;

interface Edit {
  readonly table: SyncedTable;
  /** The row as it stands now. */
  readonly row: SyncedRow;
  /** The values that the device wants to write. */
  readonly values: Values;
  readonly deviceId: string;
  readonly madeAt: number;
  /** Set if the change is tried again: it knows only what its device had written by then. */
  readonly firstMadeAt: number | undefined;
  /** The version of the row that the device had. */
  readonly knownVersion: number;
  /** Whether another device has changed a field later. */
  readonly isOutdated: (field: string) => boolean;
}

/**
 * Merges lists that were changed on two devices at the same time, entry by entry. If two members each add a fee to a
 * repair, both fees stay, and a removed entry stays removed.
 */
export async function mergeUnheard(shop: ShopWriter, edit: Edit): Promise<Values> {
  const { table, row, values, knownVersion, isOutdated } = edit;
  const merged: Record<string, SqlValue> = {};
  if (row.syncVersion <= knownVersion) return merged;
  for (const [field, said] of Object.entries(values)) {
    const column = table.columns[field]!;
    if (column.kind !== 'json') continue;
    const name = sqlName(field, column);
    const writes = await writesOf(shop, edit, name);
    const isHeard = (write: ListWrite) => write.version <= knownVersion;
    const isKnown = (write: ListWrite) => isHeard(write) || write.isOwn;
    // Of its own changes that wait to be sent, a device does not know what was merged into them.
    const isAsKnown = (write: ListWrite) => isHeard(write) || (isKnown(write) && write.kept === write.said);
    if (writes.every(isAsKnown) && !(await hasServerWritten(shop, edit, name))) continue;
    // The list before this change, as the device knew it: from the server, or from its own later change.
    const last = writes.findLast(isKnown);
    const before = last && (isHeard(last) ? last.kept : last.said);
    const [known, mine, theirs] = [before, said, (row as unknown as Values)[field]].map(
      (text) => readJson(text as string | null) ?? [],
    );
    const list = isOutdated(field) ? mergeValue(known, theirs, mine) : mergeValue(known, mine, theirs);
    const isEmpty = Array.isArray(list) && list.length === 0;
    merged[field] = isEmpty && column.nullable ? null : JSON.stringify(list);
  }
  return merged;
}

/** Whether the server has changed a list since the device heard of it, as it does when customers are merged. */
async function hasServerWritten(
  { tx }: ShopWriter,
  { row, knownVersion }: Edit,
  name: string,
): Promise<boolean> {
  const its = sql`row_id = ${row.id} AND column_name = ${name} AND device_id IS NULL`;
  return (await countRows(tx, sql`${columnTimes} WHERE ${its} AND version > ${knownVersion}`)) > 0;
}

const listWrite = { isOwn: boolean(), version: integer(), said: json(), kept: json() };

/** A change of a list: `said` is what the device sent, `kept` the list after merging. */
interface ListWrite {
  /** Whether the device had written it before, or has it from the backup of the one that did. */
  readonly isOwn: boolean;
  readonly version: number;
  readonly said: string;
  readonly kept: string;
}

function writesOf(
  { tx, tenantId }: ShopWriter,
  { row, deviceId, madeAt, firstMadeAt }: Edit,
  name: string,
): Promise<ListWrite[]> {
  const sent = sql`operation -> 'changes' -> ${name}`;
  // A device sends its changes in the order in which they were made, but for what is tried again.
  const isLater = sql`(${firstMadeAt !== undefined} OR operation -> 'meta' ->> 'made_at' IS NOT NULL)
    AND operation ->> 'client_ts' > ${new Date(firstMadeAt ?? madeAt).toISOString()}`;
  return tx.all(
    sql`SELECT ${deviceId} IN (device_id, coalesce(resent_by, device_id)) AND NOT (${isLater}) AS is_own,
          result ->> 'sync_version' AS version, ${sent} AS said,
          coalesce(result -> 'server_values' -> ${name}, ${sent}) AS kept
        FROM ${operations}
        WHERE operation ->> 'entity_id' = ${row.id} AND tenant_id = ${tenantId} AND status = 'applied' AND ${sent} IS NOT NULL
        ORDER BY version`,
    listWrite,
  );
}
