import { closedStatuses, givenUpDecisions } from '#core/codes/cases.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';

const shape = { ...pick(caseParts, 'id', 'qty', 'syncVersion', 'createdAt'), partId: uuid() };

/** Pieces of a part that are reserved for a repair. */
type ReservedPart = Shaped<typeof shape>;

/**
 * The parts that are planned for devices still in work. Devices that were given up or handed back reserve nothing.
 * `where` is a condition on the parts `p` of repairs.
 */
export function readReserved(read: Reader, where: Sql): Promise<ReservedPart[]> {
  return read.all(
    sql`SELECT ${namesOf(shape, 'p')}
        FROM ${caseParts} p JOIN ${cases} c ON c.id = p.case_id AND c.current_cycle = p.cycle
        WHERE ${where} AND p.part_id IS NOT NULL AND p.state IN ('planned', 'reserved') AND ${notDeleted('p')}
          AND ${notDeleted('c')} AND c.status NOT IN ${closedStatuses}
          AND NOT EXISTS (SELECT 1 FROM ${caseItems} i WHERE i.id = p.case_item_id
            AND (i.decision IN ${givenUpDecisions} OR i.deleted_at IS NOT NULL))`,
    shape,
  );
}

/** How many pieces of each part are reserved, by the part's id. */
export function piecesByPart(reserved: readonly ReservedPart[]): ReadonlyMap<string, number> {
  const byPart = [...groupBy(reserved, ({ partId }) => partId)];
  return new Map(byPart.map(([partId, lines]) => [partId, sumOf(lines, ({ qty }) => qty)]));
}
