import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';

/** A condition on the repairs `c`: they have a device of this kind, in any cycle. */
export function withCategory(categoryId: string): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseItems} d WHERE ${ofCategory(categoryId)})`;
}

/** A condition on the cycles `y`: they have a device of this kind. */
export function cycleWithCategory(categoryId: string): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseItems} d WHERE d.case_cycle_id = y.id AND ${ofCategory(categoryId)})`;
}

const ofCategory = (categoryId: string) =>
  sql`d.case_id = c.id AND d.device_category_id = ${categoryId} AND ${notDeleted('d')}`;
