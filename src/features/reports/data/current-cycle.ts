import { sql } from '#core/db/sql.ts';

// What a repair `c` says of itself holds for the cycle `y` that it is in. The server notes the same there: a device without a
// connection would leave out what was handed over today.

const isCurrent = sql`y.number = c.current_cycle`;

/** Whose work a cycle is. */
export const technicianOfCycle = sql`iif(${isCurrent}, c.technician_id, y.technician_id)`;

export const endOfCycle = sql`coalesce(y.closed_at, iif(${isCurrent}, c.closed_at, NULL))`;

export const outcomeOfCycle = sql`coalesce(y.outcome, iif(${isCurrent}, c.outcome, NULL))`;
