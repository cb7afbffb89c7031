import { shownReference } from '#core/codes/case-reference.ts';
import { sumOf } from '#core/data/group-by.ts';
import type { CaseDocumentsData, DocumentedCycle } from './case-documents-data.ts';

// A repair that comes back is another one to its customer: each of its papers says what belongs to one cycle.

/** The one that the devices are in, or were in last. */
export function currentCycleOf({ cycles }: Pick<CaseDocumentsData, 'cycles'>): DocumentedCycle {
  return cycles.at(-1)!;
}

/** The repair's number on the papers of a cycle: `ATL-000123-R1` */
export function referenceIn(
  { number }: Pick<DocumentedCycle, 'number'>,
  { reference }: Pick<CaseDocumentsData, 'reference'>,
): string {
  return shownReference(reference, number);
}

/** Whether something happened since the devices came, this time. */
export function isOfCurrentCycle(data: Pick<CaseDocumentsData, 'cycles'>, at: number): boolean {
  const { number, openedAt } = currentCycleOf(data);
  return number === 1 || at >= openedAt;
}

/** What the customer pays for one cycle alone. */
export function costOf(
  { number, billedTotal }: DocumentedCycle,
  { cycles, billedTotal: whole }: Pick<CaseDocumentsData, 'cycles' | 'billedTotal'>,
): number {
  const isCurrent = number === cycles.at(-1)?.number;
  return isCurrent ? whole - sumOf(cycles.slice(0, -1), (cycle) => cycle.billedTotal) : billedTotal;
}

interface Billed {
  readonly number: number;
  readonly closedAt: number | null;
  readonly cost: number;
}

/**
 * The number of the invoice of a cycle: `FAC-000009`, and `FAC-000009-R1` for what a return has added. It stays what it was:
 * each return has an invoice of its own, with the day on which it was over. Nothing while the devices are in the shop.
 */
export function invoiceNumberIn(
  { number, closedAt }: Billed,
  cycles: readonly Billed[],
  invoiceNumber: string | null,
): string | null {
  if (closedAt === null || invoiceNumber === null) return null;
  const first = cycles.find(({ cost }) => cost !== 0);
  return number === (first?.number ?? number) ? invoiceNumber : shownReference(invoiceNumber, number);
}
