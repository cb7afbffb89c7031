import type { Column } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { readState } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';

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
