import { isGivenUp } from '#core/codes/cases.ts';
import type { Row } from '#core/db/table.ts';
import type { caseItems } from '#core/db/tables/case-items.ts';

/**
 * What a customer pays for one device: its diagnosis fee if it was given up, otherwise the agreed price, or the actual
 * one where `mode` says so. Nothing is due before they have answered.
 */
export function billableAmount(
  device: Pick<Row<typeof caseItems>, 'decision' | 'agreedPrice' | 'diagnosisFee'>,
  actualPrice: number,
  mode: string | null = 'agreed',
): number {
  if (isGivenUp(device.decision)) return device.diagnosisFee;
  if (device.decision !== 'accepted') return 0;
  const agreedPrice = device.agreedPrice ?? actualPrice;
  if (mode === 'actual') return actualPrice;
  if (mode === 'higher') return Math.max(agreedPrice, actualPrice);
  if (mode === 'lower') return Math.min(agreedPrice, actualPrice);
  return agreedPrice;
}
