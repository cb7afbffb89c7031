/*
 * Lets the member narrow a report and stores the choices in the container. The period is one value
 * for all reports, whereas the other filters are kept per report id. Controls never write to the
 * store themselves: they hand a partial change to the bar, which merges it into the choices of
 * this report.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { shopZoneProvider } from '#core/time/zone.ts';
import { ListToolbar } from '#core/ui/list/list-toolbar.tsx';
import { useIsPageRead } from '#core/ui/page/page-read.tsx';
import { PeriodPicker } from '#core/ui/period/period-picker.tsx';
import {
  type ChosenFilters,
  chosenFiltersProvider,
  chosenPeriodProvider,
  reportPeriodProvider,
} from '../../data/report/filters.ts';
import { type ReportId, reports } from '../../data/reports.ts';
import styles from './filter-bar.module.css';
import { filterControls } from './filter-controls.tsx';

const isSnapshot = text(
  "Instantané : la période ne s'applique pas.",
  'Snapshot: the period does not apply.',
  'لقطة آنية: لا تُطبَّق الفترة.',
);

/**
 * Serves both as the default for a report without choices and as the value stored when the filters
 * are cleared.
 */
const nothingChosen: ChosenFilters = {};

/** The filters of a report: the period, which all reports share, and the report's own ones. */
export function ReportFilterBar({ id }: { id: ReportId }) {
  const t = useText();
  const container = useContainer();
  const chosen = useWatch(chosenFiltersProvider)[id] ?? nothingChosen;
  const { filters } = reports[id];
  const isRead = useIsPageRead();
  // Replaces the entry of this report and leaves those of the others. The updater form works on
  // the stored map, so no copy from an earlier render is written back.
  const keep = (next: ChosenFilters) =>
    container.set(chosenFiltersProvider, (all) => ({ ...all, [id]: next }));
  // The button for clearing is offered only if some value is set. Values are checked instead of
  // keys, because a filter set back to undefined leaves its key behind. Clearing does not touch
  // the period, which is stored elsewhere.
  return (
    <div className={styles.bar}>
      <ListToolbar
        filters={
          <>
            {filters.includes('period') ? (
              <ReportPeriod />
            ) : (
              <span className={styles.snapshot} data-testid="report-snapshot">
                {t(isSnapshot)}
              </span>
            )}
            {filters.map((key) => {
              // The period is drawn above and has no entry in filterControls, so it must be ruled
              // out before the lookup. Until the page is read, no other control is drawn.
              const Control = isRead && key !== 'period' && filterControls[key];
              return (
                Control && <Control key={key} chosen={chosen} change={(one) => keep({ ...chosen, ...one })} />
              );
            })}
          </>
        }
        onClearFilters={
          Object.values(chosen).some((value) => value !== undefined) ? () => keep(nothingChosen) : undefined
        }
        testId="report-filter-bar"
      />
    </div>
  );
}

function ReportPeriod() {
  const container = useContainer();
  // Reads the period in effect but writes to the provider of the chosen one. An empty choice is
  // ignored, so the report keeps its period.
  return (
    <PeriodPicker
      value={useWatch(reportPeriodProvider)}
      onChange={(period) => period && container.set(chosenPeriodProvider, period)}
      presets={['today', 'last7', 'last30', 'thisMonth']}
      zone={useWatch(shopZoneProvider)}
      testId="report-period"
    />
  );
}
