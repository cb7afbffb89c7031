import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';

/**
 * An SQL condition: parts were built in during this repair, even if they were taken out again. Such a repair cannot be
 * deleted.
 */
export function withUsedParts(caseId: string | Sql): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseParts}
    WHERE case_id = ${caseId} AND ${notDeleted()} AND state IN ('used', 'returned'))`;
}
