import type { Writer } from '#core/db/database.ts';
import { upsert } from '#core/db/write.ts';
import { columnTimes } from '../store/server-tables.ts';

interface RowChange {
  readonly rowId: string;
  /** By the server's clock. */
  readonly changedAt: number;
  /** The version of the row that it made. */
  readonly version: number;
  /** None where a member had the server do it. */
  readonly deviceId: string | null;
}

/** Keeps when columns were changed: what another device did before, and tells later, does not replace them. */
export async function noteChange(
  write: Writer,
  change: RowChange,
  columnNames: readonly string[],
): Promise<void> {
  await write.batch(columnNames.map((columnName) => upsert(columnTimes, { ...change, columnName })));
}
