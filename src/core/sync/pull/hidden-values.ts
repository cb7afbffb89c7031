import type { Column } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { readState } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { readAwaitedTables } from './values-of-rights.ts';

/** Whether the server keeps the value of a column from the member whom it answers. */
export type IsHidden = (column: Column) => boolean;

/**
 * What the server hides, by the rights that it told last. It sends 0 in place of such a value where its own table has no NULL,
 * and that 0 must not be taken for the truth.
 */
export async function readHidden(read: Reader, me?: WireRow): Promise<IsHidden> {
  const { permissions } = me ?? (JSON.parse((await readState(read, 'me')) || '{}') as WireRow);
  if (!Array.isArray(permissions)) return () => false;
  return ({ shownTo }) => shownTo !== undefined && !shownTo.some((right) => permissions.includes(right));
}

/**
 * Whether an empty value means that the shop has none. Otherwise this device was not told it, or not yet after a member who may
 * not see it.
 */
export async function isEmptyForGood(read: Reader, table: SyncedTable, column: Column): Promise<boolean> {
  const [isHidden, awaited] = await Promise.all([readHidden(read), readAwaitedTables(read)]);
  return !isHidden(column) && !awaited.includes(table.name);
}
