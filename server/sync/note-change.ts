import type { Writer } from '#core/db/database.ts';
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
