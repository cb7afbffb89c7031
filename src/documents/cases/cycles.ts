import { shownReference } from '#core/codes/case-reference.ts';
import { sumOf } from '#core/data/group-by.ts';
import { billedDevices, type CaseDocumentsData, type DocumentedCycle } from './case-documents-data.ts';

// A repair that comes back is another one to its customer: each of its papers says what belongs to one cycle.

/** The one that the devices are in, or were in last. */
export function currentCycleOf({ cycles }: Pick<CaseDocumentsData, 'cycles'>): DocumentedCycle {
  return cycles.at(-1)!;
}

/** The one that an invoice is from: the last that cost something. */
export function billedCycleOf(data: Pick<CaseDocumentsData, 'cycles' | 'devices'>): DocumentedCycle {
  const billed = new Set(billedDevices(data).map(({ cycle }) => cycle));
  return data.cycles.findLast(({ number }) => billed.has(number)) ?? currentCycleOf(data);
}

/** Nothing while something on it is still in the shop: it is a pro forma until then. */
export function invoiceNumberOf(data: CaseDocumentsData): string | null {
  return billedCycleOf(data).closedAt === null ? null : data.invoiceNumber;
}

/** The repair's number on the papers of a cycle: `ATL-000123-R1` */
export function referenceIn(
  { number }: Pick<DocumentedCycle, 'number'>,
  { reference }: Pick<CaseDocumentsData, 'reference'>,
): string {
  return shownReference(reference, number);
}

/** What the customer pays for the last cycle alone. */
export function currentTotal({ cycles, billedTotal }: CaseDocumentsData): number {
  return billedTotal - sumOf(cycles.slice(0, -1), (cycle) => cycle.billedTotal);
}

/** Whether something happened since the devices came, this time. */
export function isOfCurrentCycle(data: Pick<CaseDocumentsData, 'cycles'>, at: number): boolean {
  const { number, openedAt } = currentCycleOf(data);
  return number === 1 || at >= openedAt;
}
