/*
 * Counts a shop's live repairs in three statuses with one grouped query, and turns the rows into a
 * map from technician id to count.
 */
import { integer } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQuery } from '#core/shop/shop-query.ts';

/** How many repairs each technician is in the middle of. */
export const technicianWorkloadProvider = shopQuery(
  'technicianWorkload',
  new Map(),
  async (read, { tenantId }) => {
    const rows = await read.all(
      sql`SELECT technician_id, count(*) AS count FROM ${cases}
        WHERE ${liveRowsOf(tenantId)} AND technician_id IS NOT NULL
          AND status IN ('quote_accepted', 'waiting_parts', 'in_progress')
        GROUP BY technician_id`,
      { technicianId: cases.columns.technicianId, count: integer() },
    );
    // Grouping yields no row for a technician without such repairs, so looking one up gives
    // undefined, not 0.
    return new Map(rows.map(({ technicianId, count }) => [technicianId, count]));
  },
);
