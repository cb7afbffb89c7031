import { service } from '#core/providers/index.ts';
import { memberState } from '#core/shop/member-state.ts';
import { clockProvider } from '#core/time/clock.ts';
import { todayProvider } from '#core/time/now.ts';
import { type Period, periodOf } from '#core/time/period.ts';

export const dashboardRanges = ['today', 'last7', 'last30', 'last90'] as const;

export type DashboardRange = (typeof dashboardRanges)[number];

/** The period that is chosen on the dashboard. */
export const dashboardRangeProvider = memberState<DashboardRange>('dashboardRange', () => 'today');

/** Its first and last day. They move on at midnight. */
export const dashboardPeriodProvider = service(
  'dashboardPeriod',
  (ref): Period => {
    ref.watch(todayProvider);
    return periodOf(ref.watch(dashboardRangeProvider), ref.read(clockProvider)());
  },
  { whileWatched: true },
);
