import { shownReference } from '#core/codes/case-reference.ts';
import { closedStatuses } from '#core/codes/cases.ts';
import { boolean, integer, nullable, string, timestamp } from '#core/db/column.ts';
import { cameIn, ofCurrentCycle } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { users } from '#core/db/tables/users.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import { DAY } from '#core/time/durations.ts';

const fields = {
  ...pick(cases, 'id', 'reference', 'status', 'customerId', 'priority', 'technicianId', 'currentCycle'),
  ...pick(cases, 'promisedAt', 'readyAt'),
  ...pick(cases, 'estimatedPrice', 'agreedTotal', 'billedTotal', 'balance'),
};

const shape = {
  ...fields,
  /** When the devices came in, or came back the last time. */
  receivedAt: timestamp(),
  /** For a repair that ended here and that the server has not heard of yet, the time of its last move. */
  closedAt: nullable(timestamp()),
  customerName: string(),
  customerPhone: nullable(string()),
  /** The customer was anonymised. */
  isCustomerForgotten: boolean(),
  device: nullable(string()),
  problem: nullable(string()),
  technicianName: nullable(string()),
  itemCount: integer(),
  dirty: boolean(),
  demo: boolean(),
};

/** One repair as every list, board and lookup shows it. */
export type CaseSummary = Shaped<typeof shape>;

/**
 * Reads repairs by the ids that a query finds, in its order. The ids are found first, so that the query's `LIMIT`
 * applies before the other tables are joined.
 *
 *     readCases(read, sql`SELECT c.id FROM ${cases} c WHERE c.customer_id = ${id} ORDER BY c.received_at LIMIT 20`)
 */
export function readCases(read: Reader, ids: Sql): Promise<CaseSummary[]> {
  return read.all(
    sql`WITH found AS MATERIALIZED (SELECT id, row_number() OVER () AS place FROM (${ids}))
        SELECT ${namesOf(fields, 'c')}, ${cameIn} AS received_at,
          COALESCE(c.closed_at, CASE WHEN c.status IN ${closedStatuses} THEN c.status_changed_at END) AS closed_at,
          COALESCE(cu.name, '') AS customer_name, ${numberToCall} AS customer_phone,
          cu.anonymized_at IS NOT NULL AS is_customer_forgotten,
          NULLIF(TRIM(COALESCE(i.brand, '') || ' ' || COALESCE(i.model, '')), '') AS device,
          i.reported_problem AS problem, tu.name AS technician_name,
          (SELECT count(*) FROM ${caseItems} n WHERE n.case_id = c.id AND n.deleted_at IS NULL AND ${ofCurrentCycle('n')})
            AS item_count, c._local_dirty AS dirty, c.is_demo AS demo
        FROM found JOIN ${cases} c ON c.id = found.id
        LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        LEFT JOIN ${users} tu ON tu.id = c.technician_id
        LEFT JOIN ${caseItems} i ON i.id = (SELECT first.id FROM ${caseItems} first
          WHERE first.case_id = c.id AND first.deleted_at IS NULL ORDER BY first.cycle DESC, first.item_index LIMIT 1)
        ORDER BY found.place`,
    shape,
  );
}

/** How many repairs `c` meet a condition. */
export async function countCases(read: Reader, where: Sql): Promise<{ count: number }> {
  return { count: await countRows(read, sql`${cases} c WHERE ${where}`) };
}

/** The reference as people see it: `MNT-000042-R1` for a repair that came back once. */
export function caseDisplayReference({
  reference,
  currentCycle,
}: Pick<CaseSummary, 'reference' | 'currentCycle'>): string {
  return shownReference(reference, currentCycle);
}

/** The reference without the number of times that the repair came back: `MNT-000042` for `MNT-000042-R1`. */
export function firstReference(shown: string): string {
  return shown.replace(/-R\d+$/, '');
}

/** The first device, or its fault where its make is unknown, and how many more devices there are. */
export function caseDeviceLine({
  device,
  problem,
  itemCount,
}: Pick<CaseSummary, 'device' | 'problem' | 'itemCount'>): string {
  const first = device ?? problem ?? '';
  return itemCount < 2 ? first : `${first} +${itemCount - 1}`;
}

/** Whether something happened since the devices came in, not on an earlier visit. */
export function isOfThisVisit(
  { currentCycle, receivedAt }: Pick<CaseSummary, 'currentCycle' | 'receivedAt'>,
  at: number,
): boolean {
  return currentCycle === 1 || at >= receivedAt;
}

/** How many times 24 hours have passed, whatever the calendar says. */
export function daysSince(instant: number, now: number): number {
  return Math.max(0, Math.floor((now - instant) / DAY));
}
