/*
 * Shows chosen totals of a job as a row of tiles, with the numbers formatted for the member's
 * language. A total that the job does not report is shown as zero.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import type { ImportJob } from '../data/import-job.ts';
import * as texts from '../texts.ts';

interface ImportTotalsProps {
  job: ImportJob;
  /**
   * Tiles appear in this order. The type admits only names that have a label in totalNames.
   */
  totals: readonly (keyof typeof texts.totalNames)[];
}

/** The number of rows by result. */
export function ImportTotals({ job, totals }: ImportTotalsProps) {
  const t = useText();
  const format = useFormats();
  return (
    <MetricTiles label={t(texts.stepNames.summary)} counts testId="import-totals">
      {totals.map((total) => (
        <MetricTile
          key={total}
          label={t(texts.totalNames[total])}
          value={format.quantity(job.totals[total] ?? 0)}
          testId={`import-total-${total}`}
        />
      ))}
    </MetricTiles>
  );
}
