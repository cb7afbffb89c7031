import { appDatabaseProvider } from '#core/db/app-database.ts';
import { type LiveProvider, liveBy, type Ref } from '#core/providers/index.ts';
import { caseViewerProvider } from '#core/shop/case-viewer.ts';
import { filteredList } from '#core/shop/filtered-list.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { clockProvider } from '#core/time/clock.ts';
import { countCases } from '../case-summary.ts';
import { type ActiveCaseFilter, everyActiveCase } from './active-case-view.ts';
import { isActive, listActiveCases } from './active-cases.ts';
import { everyClosedCase, isClosed, listClosedCases } from './closed-cases.ts';

// The lists of repairs, live: what is written anywhere shows here at once.

export const activeCases = filteredList('activeCases', {
  owner: caseViewerProvider,
  unfiltered: everyActiveCase,
  where: isActive,
  rows: listActiveCases,
  totals: countCases,
  pageSize: 500,
  keepsFilter: true,
});

export const closedCases = filteredList('closedCases', {
  owner: caseViewerProvider,
  unfiltered: everyClosedCase,
  where: isClosed,
  rows: listClosedCases,
  totals: countCases,
});

/** All open repairs that the viewer sees, whatever the list shows of them: the figure in the navigation. */
export const navActiveCaseCountProvider = activeCaseCount('navActiveCaseCount', () => everyActiveCase);

/** After how many days a repaired device that nobody fetches is worth a reminder. */
export const uncollectedDaysSetting = setting('cases.uncollected_reminder_days', 7);

export const uncollectedCaseCountProvider = activeCaseCount('uncollectedCaseCount', (ref) => ({
  ...everyActiveCase,
  uncollectedDays: ref.watch(uncollectedDaysSetting),
}));

function activeCaseCount(name: string, filterOf: (ref: Ref) => ActiveCaseFilter): LiveProvider<number> {
  return liveBy(name, caseViewerProvider, 0, (ref, viewer) => {
    const filter = filterOf(ref);
    const now = ref.read(clockProvider);
    return ref
      .watch(appDatabaseProvider)
      .watch(async (read) => (await countCases(read, isActive(viewer, filter, now()))).count);
  });
}
