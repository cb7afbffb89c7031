import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

/** What was agreed for a device; while the customer has yet to answer, what it is offered for now. */
export function devicePrice({
  decision,
  agreedPrice,
  proposedPrice,
}: Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'proposedPrice'>): number | null {
  return decision === 'pending' ? (proposedPrice ?? agreedPrice) : (agreedPrice ?? proposedPrice);
}
