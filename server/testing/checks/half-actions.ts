/*
 * Groups the server's recorded operations by the group_id in their JSON and reports the groups in
 * which some were applied and others were not.
 */
import { string, uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { operations } from '../../store/server-tables.ts';

/** Actions that were only accepted in part. */
export async function halfActions(server: Database): Promise<string[]> {
  // The comparison with 'applied' gives 1 or 0, so a group with one outcome throughout has a
  // single distinct value and is left out.
  const halves = await server.all(
    sql`SELECT json_extract(operation, '$.group_id') AS id,
               group_concat(json_extract(operation, '$.entity') || ' ' || status) AS written
        FROM ${operations} WHERE id IS NOT NULL
        GROUP BY id HAVING count(DISTINCT status = 'applied') > 1`,
    { id: uuid(), written: string() },
  );
  return halves.map(({ id, written }) => `half an action: ${id} ${written}`);
}
