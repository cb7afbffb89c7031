import { within } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';

// The technician, end and outcome of a repair's current cycle are read from the repair `c`, and those of earlier ones
// from the cycle `y`. The server copies them to the cycle, but a device without a connection would otherwise miss
// today's deliveries.

const isCurrent = sql`y.number = c.current_cycle`;

export const technicianOfCycle = sql`iif(${isCurrent}, c.technician_id, y.technician_id)`;

export const endOfCycle = sql`coalesce(y.closed_at, iif(${isCurrent}, c.closed_at, NULL))`;

/** Whether a cycle ended in a period. Its repair is found by an index first: after five years, few are of these days. */
export function endedWithin(bounds: Parameters<typeof within>[0]): Sql {
  const ended = within(bounds, sql`closed_at`);
  return sql`y.case_id IN (SELECT case_id FROM ${caseCycles} WHERE ${ended} UNION SELECT id FROM ${cases} WHERE ${ended})
    AND ${within(bounds, endOfCycle)}`;
}

export const outcomeOfCycle = sql`coalesce(y.outcome, iif(${isCurrent}, c.outcome, NULL))`;

/** Whether a return was no mistake: one that was cancelled as such says nothing of the repair before. */
export const wasMeant = sql`NOT (${outcomeOfCycle} IS 'cancelled' AND coalesce(c.cancel_reason, '') IN ('created_by_mistake', 'duplicate'))`;

/** The number of the cycle in which the devices that came back in `y` were repaired. They may have missed some since. */
export const cycleBefore = sql`coalesce((SELECT max(former.cycle) FROM ${caseItems} i
  JOIN ${caseItems} former ON former.id = i.reopened_from_item_id
  WHERE i.case_id = y.case_id AND i.cycle = y.number), y.number - 1)`;
