import type { SyncedTable } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { Change } from './asked.ts';

// What a change is a part of, where its own row does not tell.

/** Whether a row was made at the same time. */
function isMadeWith({ action }: Change, table: SyncedTable, id: unknown): boolean {
  return action.some((told) => told.entity === table.name && told.op === 'create' && told.entity_id === id);
}

/** How devices come to a repair: when it is taken in, when it is taken back, or later. */
export function arrivalOf(change: Change): 'intake' | 'return' | 'correction' {
  const { operation, values } = change;
  if (isMadeWith(change, cases, values.caseId)) return 'intake';
  const cycleId = operation.entity === caseCycles.name ? operation.entity_id : values.caseCycleId;
  return isMadeWith(change, caseCycles, cycleId) ? 'return' : 'correction';
}

/** What the step of a repair asks for by itself; the others are `move`. */
export function stepOf(change: Pick<Change, 'operation'>): 'diagnosis' | 'cancellation' | 'return' | 'move' {
  const { status } = change.operation.changes;
  if (status === 'cancelled') return 'cancellation';
  if (status === 'pending') return 'return';
  return isDiagnosis(change) ? 'diagnosis' : 'move';
}

export function isDiagnosis({ operation: { changes, meta } }: Pick<Change, 'operation'>): boolean {
  return meta?.from === 'pending' && changes.status === 'inspected';
}

/** Whoever sells takes the money for it, though they may take no other. */
export function isPaidWithSale(change: Change): boolean {
  const { type, saleId } = change.values;
  return type === 'final' && change.writers.may('sales.create') && isMadeWith(change, sales, saleId);
}
