import { sql } from '#core/db/sql.ts';
import { pick, type SyncedTable } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Change } from './asked.ts';

// Tells kinds of changes apart by what else the same action wrote.

/** Whether the same action created this row. */
function isMadeWith({ action }: Change, table: SyncedTable, id: unknown): boolean {
  return action.some((told) => told.entity === table.name && told.op === 'create' && told.entity_id === id);
}

/** Whether a device is added when a repair is taken in, when it comes back, or later as a correction. */
export function arrivalOf(change: Change): 'intake' | 'return' | 'correction' {
  const { operation, values } = change;
  if (isMadeWith(change, cases, values.caseId)) return 'intake';
  const cycleId = operation.entity === caseCycles.name ? operation.entity_id : values.caseCycleId;
  return isMadeWith(change, caseCycles, cycleId) ? 'return' : 'correction';
}

/** The kind of step that a repair takes. Those without a right of their own are a `move`. */
export function stepOf(change: Pick<Change, 'operation'>): 'diagnosis' | 'cancellation' | 'return' | 'move' {
  const { status } = change.operation.changes;
  if (status === 'cancelled') return 'cancellation';
  if (status === 'pending') return 'return';
  return isDiagnosis(change) ? 'diagnosis' : 'move';
}

export function isDiagnosis({ operation: { changes, meta } }: Pick<Change, 'operation'>): boolean {
  return meta?.from === 'pending' && changes.status === 'inspected';
}

/** Selling and taking devices in include taking the money for that, even without the right to take other payments. */
export async function isPaidAtOnce(change: Change): Promise<boolean> {
  const { type, saleId } = change.values;
  if (type === 'deposit') return isOfOwnIntake(change);
  return type === 'final' && change.writers.may('sales.create') && isMadeWith(change, sales, saleId);
}

/** Whether the repair of this payment was taken in by the same member. */
export async function isOfOwnIntake({ read, values: { caseId }, writers }: Change): Promise<boolean> {
  if (!writers.may('cases.create') || typeof caseId !== 'string') return false;
  const repair = await read.first(sql`SELECT * FROM ${cases} WHERE id = ${caseId}`, pick(cases, 'createdBy'));
  return writers.userIds.includes(repair?.createdBy ?? '');
}
