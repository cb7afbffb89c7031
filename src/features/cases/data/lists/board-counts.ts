import { sumOf } from '#core/data/group-by.ts';
import { integer, money, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { users } from '#core/db/tables/users.ts';

const shape = {
  ...pick(cases, 'status', 'priority', 'technicianId'),
  technicianName: nullable(string()),
  count: integer(),
  agreedTotal: money(),
};

/** The repairs of one status, technician and priority: how many there are, and what was agreed for them. */
export type BoardCount = Shaped<typeof shape>;

/** Counts the repairs `c` that meet a condition, also for the columns of the board, which may show only the first of them. */
export async function countForBoard(
  read: Reader,
  where: Sql,
): Promise<{ count: number; board: readonly BoardCount[] }> {
  const board = await read.all(
    sql`SELECT c.status, c.priority, c.technician_id, count(*) AS count, sum(c.agreed_total) AS agreed_total,
          (SELECT name FROM ${users} u WHERE u.id = c.technician_id) AS technician_name
        FROM ${cases} c WHERE ${where} GROUP BY c.status, c.priority, c.technician_id`,
    shape,
  );
  return { count: sumOf(board, ({ count }) => count), board };
}
