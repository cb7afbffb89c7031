/*
 * Recomputes stock, reservations and used parts from the underlying rows and reports where the
 * stored figures differ. The same queries run on the server's database and on those of devices
 * whose members are not limited to certain branches. Each query returns only rows that disagree,
 * so books that add up give an empty list.
 */
import { integer, uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/**
 * Parts whose stock or reservations do not match their movements and repairs. Also repairs that took a part twice,
 * never returned it, or still have a part for a removed device.
 */
export async function miscountedStock(
  server: Database,
  devices: readonly SimulatedDevice[],
): Promise<string[]> {
  // Devices of members who work in some branches do not know the stock of the others.
  const whole = devices.filter(({ member }) => member.branchIds.length === 0);
  const books = [server, ...whole.map(({ database }) => database)];
  return (await Promise.all(books.map(faultsIn))).flat();
}

async function faultsIn(database: Database): Promise<string[]> {
  // The left join keeps parts without any movement and expects 0 for them, so a leftover quantity
  // in the cache is noticed.
  const miscounted = await database.all(
    sql`SELECT p.id, p.qty_cache AS found, coalesce(sum(m.qty), 0) AS expected
        FROM ${parts} p LEFT JOIN ${standingMovements} m ON m.part_id = p.id
        WHERE p.deleted_at IS NULL GROUP BY p.id HAVING found <> expected`,
    shape,
  );
  // The same comparison for each branch in which the part has movements. A branch missing from the
  // cache counts as 0.
  const scattered = await database.all(
    sql`SELECT p.id || ' in ' || m.branch_id AS id, coalesce(p.branch_qty_cache ->> m.branch_id, 0) AS found, sum(m.qty) AS expected
        FROM ${parts} p JOIN ${standingMovements} m ON m.part_id = p.id
        WHERE p.deleted_at IS NULL AND m.branch_id IS NOT NULL GROUP BY p.id, m.branch_id HAVING found <> expected`,
    shape,
  );
  // Only planned lines of open repairs count, in the current cycle and with a pending or accepted
  // decision. The conditions sit inside the subquery so that a part with no such line stays in the
  // result with 0 expected.
  const misreserved = await database.all(
    sql`SELECT p.id, p.reserved_qty_cache AS found, coalesce(sum(l.qty), 0) AS expected
        FROM ${parts} p LEFT JOIN (
          SELECT l.part_id, l.qty FROM ${caseParts} l JOIN ${cases} c ON c.id = l.case_id
            JOIN ${caseItems} i ON i.id = l.case_item_id AND i.cycle = c.current_cycle
          WHERE l.state = 'planned' AND c.closed_at IS NULL AND i.decision IN ('pending', 'accepted')
            AND l.deleted_at IS NULL AND c.deleted_at IS NULL AND i.deleted_at IS NULL) l ON l.part_id = p.id
        WHERE p.deleted_at IS NULL GROUP BY p.id HAVING found <> expected`,
    shape,
  );
  // Taking a part out is a negative movement, hence the minus sign. A used line of 2 with one
  // movement of -2 gives 2, and with two of them 4, which is reported. A line that is deleted or
  // not used must come to 0, so what was taken has to be returned.
  const mistaken = await database.all(
    sql`SELECT l.id, -coalesce(sum(m.qty), 0) AS found, iif(l.state = 'used' AND l.deleted_at IS NULL, l.qty, 0) AS expected
        FROM ${caseParts} l LEFT JOIN ${standingMovements} m ON m.case_part_id = l.id
        GROUP BY l.id HAVING found <> expected`,
    shape,
  );
  // Such a line can match its movements exactly, so the comparison above would not notice it.
  const stranded = await database.all(
    sql`SELECT l.id FROM ${caseParts} l JOIN ${caseItems} i ON i.id = l.case_item_id
        WHERE l.state = 'used' AND l.deleted_at IS NULL AND i.deleted_at IS NOT NULL`,
    { id: uuid() },
  );
  // Here the running sum covers the part across all branches: after 5 and -2, the second movement
  // must say 3. IS NOT also catches a missing qty_after, for which <> would give null and drop the
  // row.
  const misplaced = await database.all(
    sql`SELECT * FROM (SELECT id, qty_after AS found,
          sum(qty) OVER (PARTITION BY part_id ORDER BY occurred_at, id) AS expected FROM ${standingMovements})
        WHERE found IS NOT expected`,
    shape,
  );
  return [
    ...stranded.map(({ id }) => `case part ${id}: used on a device that was taken out`),
    ...misplaced.map(({ id, found, expected }) => `movement ${id}: ${found} after it, not ${expected}`),
    ...[...miscounted, ...scattered].map(
      ({ id, found, expected }) => `part ${id}: ${found} in stock, not ${expected}`,
    ),
    ...misreserved.map(({ id, found, expected }) => `part ${id}: ${found} reserved, not ${expected}`),
    ...mistaken.map(({ id, found, expected }) => `case part ${id}: ${found} taken, not ${expected}`),
  ];
}

/**
 * Queries that use this shape must name their columns id, found and expected.
 */
const shape = { id: uuid(), found: integer(), expected: integer() };
