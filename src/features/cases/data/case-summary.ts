import {
  type CasePriority,
  type CaseStatus,
  casePriorities,
  caseStatuses,
  isClosedStatus,
} from '#core/codes/cases.ts';
import { boolean, integer, money, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';

const shape = {
  id: uuid(),
  reference: string(),
  status: string(),
  customerId: uuid(),
  customerName: string(),
  customerPhone: nullable(string()),
  device: nullable(string()),
  problem: nullable(string()),
  priority: string(),
  technicianId: nullable(uuid()),
  technicianName: nullable(string()),
  receivedAt: timestamp(),
  promisedAt: nullable(timestamp()),
  closedAt: nullable(timestamp()),
  estimatedPrice: nullable(money()),
  agreedTotal: money(),
  billedTotal: money(),
  balance: money(),
  currentCycle: integer(),
  itemCount: integer(),
  dirty: boolean(),
  demo: boolean(),
};

/** One repair as every list, board and lookup shows it. */
export interface CaseSummary extends Omit<Shaped<typeof shape>, 'status' | 'priority'> {
  readonly status: CaseStatus;
  readonly priority: CasePriority;
}

/**
 * Repairs by the ids that a query finds, in its order. The query stands alone so that its limit holds before anything
 * is joined.
 *
 *     readCases(read, sql`SELECT c.id FROM cases c WHERE c.customer_id = ${id} ORDER BY c.received_at LIMIT 20`)
 */
export async function readCases(read: Reader, ids: Sql): Promise<CaseSummary[]> {
  const rows = await read.all(
    sql`WITH found AS MATERIALIZED (SELECT id, row_number() OVER () AS place FROM (${ids}))
        SELECT c.id, c.reference, c.status, c.customer_id, COALESCE(cu.name, '') AS customer_name,
          cu.primary_phone AS customer_phone, NULLIF(TRIM(COALESCE(i.brand, '') || ' ' || COALESCE(i.model, '')), '') AS device,
          i.reported_problem AS problem, c.priority, c.technician_id, tu.name AS technician_name, c.received_at,
          c.promised_at, c.closed_at, c.estimated_price, c.agreed_total, c.billed_total, c.balance, c.current_cycle,
          (SELECT count(*) FROM case_items n WHERE n.case_id = c.id AND n.deleted_at IS NULL AND n.cycle = c.current_cycle)
            AS item_count, c._local_dirty AS dirty, c.is_demo AS demo
        FROM found JOIN cases c ON c.id = found.id
        LEFT JOIN customers cu ON cu.id = c.customer_id
        LEFT JOIN users tu ON tu.id = c.technician_id
        LEFT JOIN case_items i ON i.id = (SELECT first.id FROM case_items first
          WHERE first.case_id = c.id AND first.deleted_at IS NULL ORDER BY first.cycle DESC, first.item_index LIMIT 1)
        ORDER BY found.place`,
    shape,
  );
  return rows.map((row) => ({
    ...row,
    status: caseStatuses.read(row.status),
    priority: casePriorities.read(row.priority),
  }));
}

/** How many repairs `c` meet a condition. */
export async function countCases(read: Reader, where: Sql): Promise<{ count: number }> {
  const counts = await read.first(sql`SELECT count(*) AS count FROM cases c WHERE ${where}`, {
    count: integer(),
  });
  return counts ?? { count: 0 };
}

/** The reference as it is shown: reopened repairs say how often. */
export function caseDisplayReference({
  reference,
  currentCycle,
}: Pick<CaseSummary, 'reference' | 'currentCycle'>): string {
  return currentCycle < 2 ? reference : `${reference}-R${currentCycle - 1}`;
}

/** The reference that a repair had from the beginning, of one as it is shown. */
export function firstReference(shown: string): string {
  return shown.replace(/-R\d+$/, '');
}

/** What was brought in: the first device, or what is wrong with it, and how many more there are. */
export function caseDeviceLine({
  device,
  problem,
  itemCount,
}: Pick<CaseSummary, 'device' | 'problem' | 'itemCount'>): string {
  const first = device ?? problem ?? '';
  return itemCount < 2 ? first : `${first} +${itemCount - 1}`;
}

/** Whether the customer was promised the device for an earlier moment. One that waits for its owner is never late. */
export function isCaseOverdue(
  { status, promisedAt }: Pick<CaseSummary, 'status' | 'promisedAt'>,
  now: number,
): boolean {
  const waitsForOwner = status === 'ready_for_pickup' || status === 'quote_refused';
  return promisedAt !== null && promisedAt < now && !isClosedStatus(status) && !waitsForOwner;
}

/** Whole days that have passed, by the clock rather than the calendar. */
export function daysSince(instant: number, now: number): number {
  return Math.max(0, Math.floor((now - instant) / 86_400_000));
}
