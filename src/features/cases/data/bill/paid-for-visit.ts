import type { BilledCase } from './case-content.ts';
import { caseFigures } from './case-figures.ts';

/** What the customer has paid beyond what earlier cycles cost: all of it is theirs again once the repair is cancelled. */
export function paidForVisit({ content, terms }: BilledCase): number {
  const repair = { ...content.repair, status: 'cancelled' } as const;
  const { billedTotal } = caseFigures({ ...content, repair }, terms).total;
  return Math.max(0, repair.paidTotal - billedTotal);
}
