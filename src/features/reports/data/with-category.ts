import { notDeleted } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';

/** A condition on the repairs `c`: a device of that kind was among what came in, whenever that was. */
export function withCategory(categoryId: string): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseItems} d WHERE ${ofCategory(categoryId)})`;
}

/** The same for what came in with the cycle `y`. */
export function cycleWithCategory(categoryId: string): Sql {
  return sql`EXISTS (SELECT 1 FROM ${caseItems} d WHERE d.case_cycle_id = y.id AND ${ofCategory(categoryId)})`;
}

const ofCategory = (categoryId: string) =>
  sql`d.case_id = c.id AND d.device_category_id = ${categoryId} AND ${notDeleted('d')}`;
