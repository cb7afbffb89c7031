import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

/** What was agreed for a device; else what it was last offered for, also where an earlier price had been agreed on. */
export function devicePrice({
  decision,
  agreedPrice,
  proposedPrice,
}: Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'proposedPrice'>): number | null {
  return decision === 'accepted' ? (agreedPrice ?? proposedPrice) : (proposedPrice ?? agreedPrice);
}
