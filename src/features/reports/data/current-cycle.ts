import { sql } from '#core/db/sql.ts';

// The technician, end and outcome of a repair's current cycle are read from the repair `c`, and those of earlier ones
// from the cycle `y`. The server copies them to the cycle, but a device without a connection would otherwise miss
// today's deliveries.

const isCurrent = sql`y.number = c.current_cycle`;

export const technicianOfCycle = sql`iif(${isCurrent}, c.technician_id, y.technician_id)`;

export const endOfCycle = sql`coalesce(y.closed_at, iif(${isCurrent}, c.closed_at, NULL))`;

export const outcomeOfCycle = sql`coalesce(y.outcome, iif(${isCurrent}, c.outcome, NULL))`;
