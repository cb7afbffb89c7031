import type { BilledCase } from './case-content.ts';
import { caseFigures } from './case-figures.ts';

/** What the customer has paid for the current cycle. If the repair is cancelled, all of it is theirs again. */
export function paidForVisit({ content, terms }: BilledCase): number {
  const repair = { ...content.repair, status: 'cancelled' } as const;
  const { billedTotal } = caseFigures({ ...content, repair }, terms).total;
  return Math.max(0, repair.paidTotal - billedTotal);
}
