import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { liveBy, type Ref, type Stream, service } from '#core/providers/index.ts';
import { intSetting, tenantSettingsProvider } from '#core/settings/tenant-settings.ts';
import { clockProvider } from '#core/time/clock.ts';
import { caseQueryBy, caseViewerProvider } from '../case-viewer.ts';
import { activeCaseFilterProvider, activeCaseLimitProvider, everyActiveCase } from './active-case-view.ts';
import { countActiveCases, listActiveCases, listClosedCases } from './active-cases.ts';

// The lists of repairs, live: what is written anywhere shows here at once.

export const activeCasesProvider = liveBy('activeCases', caseViewerProvider, [], (ref, viewer) => {
  const filter = ref.watch(activeCaseFilterProvider);
  const limit = ref.watch(activeCaseLimitProvider);
  return watch(ref, (read, now) => listActiveCases(read, viewer, filter, { now, limit }));
});

export const activeCaseCountProvider = liveBy('activeCaseCount', caseViewerProvider, 0, (ref, viewer) => {
  const filter = ref.watch(activeCaseFilterProvider);
  return watch(ref, (read, now) => countActiveCases(read, viewer, filter, now));
});

/** All open repairs that the viewer sees, whatever the list shows of them: the figure in the navigation. */
export const navActiveCaseCountProvider = liveBy('navActiveCaseCount', caseViewerProvider, 0, (ref, viewer) =>
  watch(ref, (read, now) => countActiveCases(read, viewer, everyActiveCase, now)),
);

/** After how many days a repaired device that nobody fetches is worth a reminder. */
export const uncollectedDaysProvider = service('uncollectedDays', (ref) =>
  intSetting(ref.watch(tenantSettingsProvider), 'cases.uncollected_reminder_days', 7),
);

export const uncollectedCaseCountProvider = liveBy(
  'uncollectedCaseCount',
  caseViewerProvider,
  0,
  (ref, viewer) => {
    const filter = { ...everyActiveCase, uncollectedDays: ref.watch(uncollectedDaysProvider) };
    return watch(ref, (read, now) => countActiveCases(read, viewer, filter, now));
  },
);

export const closedCasesProvider = caseQueryBy('closedCases', [], listClosedCases);

function watch<T>(ref: Ref, load: (read: Reader, now: number) => Promise<T>): Stream<T> {
  const now = ref.read(clockProvider);
  return ref.watch(appDatabaseProvider).watch((read) => load(read, now()));
}
