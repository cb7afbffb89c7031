/*
 * Reads the devices that the current visit of a repair is about. Devices of earlier visits keep
 * their rows under the same case_id, so the cycle tells them apart. Without devices the list is
 * empty.
 */
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { StoredCase } from '../change-case.ts';

/** The devices of the current cycle, in their order. */
export function readCurrentDevices(
  read: Reader,
  { id: caseId, currentCycle }: Pick<StoredCase, 'id' | 'currentCycle'>,
): Promise<Row<typeof caseItems>[]> {
  return read.all(
    sql`SELECT * FROM ${caseItems} WHERE case_id = ${caseId} AND cycle = ${currentCycle} AND ${notDeleted()}
        ORDER BY item_index`,
    caseItems,
  );
}
