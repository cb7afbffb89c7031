/*
 * Loads the sections of any report by its id. `readingProvider` gathers what a report depends on,
 * and the query follows it, so that new filters, another period or changed permissions lead to new
 * figures.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { figureQueryBy } from '#core/shop/figure-query.ts';
import { clockProvider } from '#core/time/clock.ts';
import { chosenFiltersProvider, filtersOf, reportPeriodProvider } from './report/filters.ts';
import { type ReportId, reports } from './reports.ts';

/**
 * The clock is only read, not watched. It is called when a report loads, which gives that load its
 * current time.
 */
const readingProvider = service(
  'reportReading',
  (ref) => ({
    chosen: ref.watch(chosenFiltersProvider),
    period: ref.watch(reportPeriodProvider),
    may: ref.watch(currentPermissionsProvider),
    clock: ref.read(clockProvider),
  }),
  { whileWatched: true },
);

/** The sections of a report with its current filters: `useWatch(reportSectionsProvider('debts'))`. */
export const reportSectionsProvider = figureQueryBy(
  'reportSections',
  undefined,
  (read, viewer, id: ReportId, { chosen, period, may, clock }) => {
    const { load, filters } = reports[id];
    // Without chosen filters for this report, `chosen[id]` is undefined and `filtersOf` falls back
    // to none.
    return load(read, { ...viewer, may, now: clock() }, filtersOf(filters, chosen[id], period));
  },
  { follows: readingProvider },
);
