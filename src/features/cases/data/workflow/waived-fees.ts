import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { cases } from '#core/db/tables/cases.ts';

/**
 * The fees to clear when a repair comes back. If nothing was repaired before, its fees were waived, and a later
 * success must not bring them back.
 */
export async function withoutWaivedFees(read: Reader, caseId: string): Promise<PartialRow<typeof cases>> {
  const repaired = sql`${caseItems} WHERE case_id = ${caseId} AND ${notDeleted()} AND decision = 'accepted'`;
  return (await countRows(read, repaired)) > 0 ? {} : { extraFeeLines: null, extraFees: 0 };
}
