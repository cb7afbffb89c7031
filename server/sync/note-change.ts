import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { columnTimes } from '../store/server-tables.ts';

interface RowChange {
  readonly rowId: string;
  /** In the server's time. */
  readonly changedAt: number;
  /** The row's version after the change. */
  readonly version: number;
  /** Null if a member had the server make the change. */
  readonly deviceId: string | null;
}

/**
 * Remembers when columns were changed, so that an older change from another device, which arrives later, does not
 * replace them.
 */
export async function noteChange(
  write: Writer,
  change: RowChange,
  columnNames: readonly string[],
): Promise<void> {
  await write.batch(columnNames.map((columnName) => upsert(columnTimes, { ...change, columnName })));
}

interface DeviceChange {
  /** The version of the row that the device had. */
  readonly knownVersion: number;
  readonly madeAt: number;
  readonly deviceId: string;
}

/**
 * The columns that another device has changed later. Values that the device had seen, or had written itself, were
 * replaced on purpose, so their time does not matter.
 */
export async function outdatedBy(
  read: Reader,
  id: string,
  { knownVersion, madeAt, deviceId }: DeviceChange,
): Promise<ReadonlySet<string>> {
  const later = await read.all(
    sql`SELECT * FROM ${columnTimes}
        WHERE row_id = ${id} AND version > ${knownVersion} AND changed_at > ${madeAt}
          AND device_id IS NOT ${deviceId}`,
    columnTimes,
  );
  return new Set(later.map(({ columnName }) => columnName));
}
