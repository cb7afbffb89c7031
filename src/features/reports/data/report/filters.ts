import type { PaymentMethod } from '#core/codes/payments.ts';
import { service } from '#core/providers/index.ts';
import { memberState } from '#core/shop/member-state.ts';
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

/** By report. */
export const chosenFiltersProvider = memberState<Readonly<Record<string, ChosenFilters>>>(
  'chosenReportFilters',
  () => ({}),
);

/** As it was chosen: the first days of a report are the last 30. */
export const chosenPeriodProvider = memberState('chosenReportPeriod', (ref) =>
  periodOf('last30', ref.read(clockProvider)(), ref.watch(shopZoneProvider)),
);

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
