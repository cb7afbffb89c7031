import { currentSessionProvider } from '#core/auth/session.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { service, state } from '#core/providers/index.ts';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { type Period, periodOf, refreshPeriod } from '#core/time/period.ts';
import { shopZoneProvider } from '#core/time/zone.ts';

/** What somebody narrowed a report to. */
export interface ChosenFilters {
  readonly branchId?: string | undefined;
  readonly technicianId?: string | undefined;
  /** Of devices. */
  readonly categoryId?: string | undefined;
  readonly partCategoryId?: string | undefined;
  readonly method?: PaymentMethod | undefined;
  readonly supplierId?: string | undefined;
  readonly tag?: string | undefined;
  /** In centimes. */
  readonly minAmount?: number | undefined;
  readonly minDays?: number | undefined;
}

export interface ReportFilters extends ChosenFilters {
  readonly period: Period;
}

export type ReportFilterKey = keyof ReportFilters;
export type ChosenFilterKey = keyof ChosenFilters;

/** Who reads reports, in which shop: nobody meets what another member has chosen. */
const readerProvider = service('reportReader', (ref) => {
  const session = ref.watch(currentSessionProvider);
  return session && [session.tenant.id, session.user.id];
});

/** By report. They stay until the app is closed. */
export const chosenFiltersProvider = state<Readonly<Record<string, ChosenFilters>>>(
  'chosenReportFilters',
  (ref) => {
    ref.watch(readerProvider);
    return {};
  },
);

/** As it was chosen: the first days of a report are the last 30. */
export const chosenPeriodProvider = state('chosenReportPeriod', (ref) => {
  ref.watch(readerProvider);
  return periodOf('last30', ref.read(clockProvider)(), ref.watch(shopZoneProvider));
});

/** The days that all reports are about. At midnight in the shop the next one begins. */
export const reportPeriodProvider = service(
  'reportPeriod',
  (ref) => refreshPeriod(ref.watch(chosenPeriodProvider), ref.watch(nowProvider)),
  { whileWatched: true },
);

/** What a report takes of what was chosen. */
export function filtersOf(
  keys: readonly ReportFilterKey[],
  chosen: ChosenFilters = {},
  period: Period,
): ReportFilters {
  const taken = Object.entries(chosen).filter(([key]) => keys.includes(key as ReportFilterKey));
  return { ...Object.fromEntries(taken), period };
}
