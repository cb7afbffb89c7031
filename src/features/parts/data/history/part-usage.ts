import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { nullable, string, timestamp } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { statusIn } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, type Portion, readPortion } from '#core/db/portion.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';

const fields = pick(caseParts, 'id', 'caseId', 'qty', 'state');

const shape = {
  ...fields,
  caseReference: string(),
  // Not a code column, so that an unknown status of a later version is shown as it is stored.
  caseStatus: string(),
  customerName: nullable(string()),
  at: timestamp(),
};

/** A repair for which the part was used or is planned. */
export type PartUsage = Shaped<typeof shape>;

/** The repairs for which a part was used or is planned, newest first. */
export const partUsageProvider = shopQueryBy('partUsage', nothing, readPartUsage);

export function readPartUsage(
  read: Reader,
  viewer: Viewer,
  { partId, limit }: { partId: string; limit: number },
): Promise<Portion<PartUsage>> {
  const all = sql`SELECT ${namesOf(fields, 'p')}, ${shownReferenceIn(sql`p.cycle`)} AS case_reference, ${statusIn(sql`p.cycle`)} AS case_status,
          cu.name AS customer_name, COALESCE(p.used_at, p.created_at) AS at
        FROM ${caseParts} p JOIN ${cases} c ON c.id = p.case_id
        LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE p.part_id = ${partId} AND ${liveRowsOf(viewer.tenantId, 'p')} AND ${visibleTo(viewer)}`;
  return readPortion(read, { all, by: sql`at DESC, p.id DESC`, limit }, (first) => read.all(first, shape));
}
