/*
 * Shows the totals of the listed quotes as a row of tiles: their number, their amount and two
 * rates. The caller passes totals that were already read, and this component just formats them for
 * the current language.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import type { readQuoteTotals } from '../../data/list/quote-list.ts';
import { quotes } from '../../texts.ts';
import * as texts from './texts.ts';

/** The total of the listed quotes, and how many were accepted. */
export function QuoteTotalsRow({ totals }: { totals: Awaited<ReturnType<typeof readQuoteTotals>> }) {
  const t = useText();
  const format = useFormats();
  // Rounds to a tenth of a percent before formatting. 3,333 basis points become 333.3, then 333,
  // then 3,330, which is 33.3%.
  const rate = (basisPoints: number) => format.percent(10 * Math.round(basisPoints / 10));
  return (
    <MetricTiles label={t(texts.quoteTotals)} scrolls testId="quotes-totals">
      <MetricTile label={t(quotes)} value={format.quantity(totals.count)} testId="quotes-total-count" />
      <MetricTile label={t(texts.totalAmount)} amount={totals.amount} testId="quotes-total-amount" />
      <MetricTile
        label={t(texts.acceptanceRate)}
        value={rate(totals.acceptanceRate)}
        tooltip={t(texts.acceptanceExplained)}
        testId="quotes-total-accepted-rate"
      />
      <MetricTile
        label={t(texts.conversionRate)}
        value={rate(totals.conversionRate)}
        testId="quotes-total-converted-rate"
      />
    </MetricTiles>
  );
}
