import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

/**
 * The price of a device: the one that the customer accepted, otherwise the latest offer, even if an earlier one had been
 * accepted.
 */
export function devicePrice({
  decision,
  agreedPrice,
  proposedPrice,
}: Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'proposedPrice'>): number | null {
  return decision === 'accepted' ? (agreedPrice ?? proposedPrice) : (proposedPrice ?? agreedPrice);
}
