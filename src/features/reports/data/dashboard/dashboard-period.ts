import { service } from '#core/providers/index.ts';
import { memberState } from '#core/shop/member-state.ts';
import { clockProvider } from '#core/time/clock.ts';
import { todayProvider } from '#core/time/now.ts';
import { type Period, periodOf } from '#core/time/period.ts';

export const dashboardRanges = ['today', 'last7', 'last30', 'last90'] as const;

export type DashboardRange = (typeof dashboardRanges)[number];

/** Which days the dashboard sums up. */
export const dashboardRangeProvider = memberState<DashboardRange>('dashboardRange', () => 'today');

/** Those days as of now: at midnight the next one begins. */
export const dashboardPeriodProvider = service(
  'dashboardPeriod',
  (ref): Period => {
    ref.watch(todayProvider);
    return periodOf(ref.watch(dashboardRangeProvider), ref.read(clockProvider)());
  },
  { whileWatched: true },
);
