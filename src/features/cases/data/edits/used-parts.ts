import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';

/** A condition: parts went into the repair, whether or not they came out again. Such a repair cannot be deleted. */
export function withUsedParts(caseId: string | Sql): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseParts}
    WHERE case_id = ${caseId} AND ${notDeleted()} AND state IN ('used', 'returned'))`;
}
