/*
 * Shows a tile with the number of repairs for each status, and opens the active cases of that
 * status when a tile is pressed. It watches its provider directly instead of through
 * FigureSection, so it shows the error with the retry button itself. Until the counts arrive, it
 * draws the tiles from an empty list.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { showActiveCases } from '#features/cases/index.ts';
import { openRepairsProvider } from '../../data/dashboard/open-repairs.ts';
import { FigureFailed } from './figure-section.tsx';
import { repairsByStatus } from './texts.ts';

/** The number of repairs in each status that there is, from intake to delivery. A new shop sees all of them. */
export function OpenRepairs() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const { status: state, data: counts = [] } = useWatch(openRepairsProvider);
  if (state === 'error') return <FigureFailed figure={openRepairsProvider} />;
  // Statuses without repairs are left out, unless that would leave nothing: counts of 0, 3 and 1
  // give two tiles, while 0, 0 and 0 give all three.
  const present = counts.filter(({ count }) => count > 0);
  return (
    <MetricTiles label={t(repairsByStatus)} most={6} counts testId="dashboard-counters">
      {(present.length > 0 ? present : counts).map(({ status, count }) => (
        <MetricTile
          key={status}
          label={t(caseStatuses.labels[status])}
          value={format.quantity(count)}
          onPress={() => showActiveCases(container, { statuses: new Set([status]) })}
          testId={`dashboard-counter-${status}`}
        />
      ))}
    </MetricTiles>
  );
}
