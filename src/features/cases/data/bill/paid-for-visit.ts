import { sumOf } from '#core/data/group-by.ts';
import type { BilledCase } from './case-content.ts';
import { caseFigures } from './case-figures.ts';

/** What the customer has paid for the present visit. If that is cancelled, all of it is theirs again. */
export function paidForVisit({ content, terms }: BilledCase): number {
  const earlier = caseFigures(content, terms).visits.slice(0, -1);
  return Math.max(0, content.repair.paidTotal - sumOf(earlier, ({ total }) => total));
}
