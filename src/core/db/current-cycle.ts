import { notDeleted } from './conditions.ts';
import { Sql, sql } from './sql.ts';
import { caseCycles } from './tables/case-cycles.ts';

// A repair that came back is one row `c` of `cases`, with a cycle for each visit of its devices. Devices and parts name
// their cycle. What else belongs to a visit, such as a message, is told from the others by its time.

/** The devices or parts of the current visit: ``sql`EXISTS (… WHERE i.case_id = c.id AND ${ofCurrentCycle('i')})` ``. */
export function ofCurrentCycle(alias: string): Sql {
  return sql`${new Sql(alias)}.cycle = c.current_cycle`;
}

/** When the devices came in for the current visit. */
export const cameIn = sql`iif(c.current_cycle = 1, c.received_at, coalesce(
  (SELECT y.opened_at FROM ${caseCycles} y WHERE y.id = c.current_cycle_id), c.received_at))`;

/** Whether something happened during the current visit: ``sql`… AND ${inCurrentCycle(sql`m.created_at`)}` ``. */
export function inCurrentCycle(moment: Sql): Sql {
  return sql`(c.current_cycle = 1 OR ${moment} >= ${cameIn})`;
}

/** The number of the cycle in which something happened. */
export function cycleAt(moment: Sql): Sql {
  return sql`iif(c.current_cycle = 1, 1, coalesce((SELECT max(y.number) FROM ${caseCycles} y
    WHERE y.case_id = c.id AND ${notDeleted('y')} AND y.opened_at <= ${moment}), 1))`;
}

/** The status of a repair in a cycle. An earlier one keeps how it ended. */
export function statusIn(cycle: Sql): Sql {
  return sql`iif(${cycle} = c.current_cycle, c.status, coalesce((SELECT y.outcome FROM ${caseCycles} y
    WHERE y.case_id = c.id AND ${notDeleted('y')} AND y.number = ${cycle}), c.status))`;
}
