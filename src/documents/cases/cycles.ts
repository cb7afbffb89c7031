import { shownReference } from '#core/codes/case-reference.ts';
import { sumOf } from '#core/data/group-by.ts';
import type { CaseDocumentsData, DocumentedCycle } from './case-documents-data.ts';

// For the customer, each visit is a repair of its own. So each document covers one cycle only.

/** The current cycle, or the last one if the devices have left. */
export function currentCycleOf({ cycles }: Pick<CaseDocumentsData, 'cycles'>): DocumentedCycle {
  return cycles.at(-1)!;
}

/** The reference of a cycle on its documents: `ATL-000123-R1` */
export function referenceIn(
  { number }: Pick<DocumentedCycle, 'number'>,
  { reference }: Pick<CaseDocumentsData, 'reference'>,
): string {
  return shownReference(reference, number);
}

/** Whether something happened during the current cycle. */
export function isOfCurrentCycle(data: Pick<CaseDocumentsData, 'cycles'>, at: number): boolean {
  const { number, openedAt } = currentCycleOf(data);
  return number === 1 || at >= openedAt;
}

export function costOfCycle(
  { number, billedTotal }: DocumentedCycle,
  {
    cycles,
    currentCycle,
    billedTotal: whole,
  }: Pick<CaseDocumentsData, 'cycles' | 'currentCycle' | 'billedTotal'>,
): number {
  // During a sync, the repair can be in a cycle that is not here yet.
  return number === currentCycle
    ? whole - sumOf(cycles.slice(0, -1), (cycle) => cycle.billedTotal)
    : billedTotal;
}

interface Billed {
  readonly number: number;
  readonly closedAt: number | null;
  readonly isUnheard?: boolean;
  readonly cost: number;
}

/**
 * The invoice number of a cycle: `FAC-000009` for the first that cost something, `FAC-000009-R1` for a later one. An
 * invoice never changes afterwards. Null while the devices are in the shop, and until the server has confirmed that they
 * left.
 */
export function invoiceNumberIn(
  { number, closedAt, isUnheard }: Billed,
  cycles: readonly Billed[],
  invoiceNumber: string | null,
): string | null {
  if (closedAt === null || isUnheard || invoiceNumber === null) return null;
  const first = cycles.find(({ cost }) => cost !== 0);
  return number === (first?.number ?? number) ? invoiceNumber : shownReference(invoiceNumber, number);
}
