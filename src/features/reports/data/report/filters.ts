import type { PaymentMethod } from '#core/codes/payments.ts';
import { service } from '#core/providers/index.ts';
import { memberState } from '#core/shop/member-state.ts';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { type Period, periodOf, refreshPeriod } from '#core/time/period.ts';
import { shopZoneProvider } from '#core/time/zone.ts';

export interface ChosenFilters {
  readonly branchId?: string | undefined;
  readonly technicianId?: string | undefined;
  /** The kind of device. */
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

export const chosenFiltersProvider = memberState<Readonly<Record<string, ChosenFilters>>>(
  'chosenReportFilters',
  () => ({}),
);

/** The period as it was chosen. The default is the last 30 days. */
export const chosenPeriodProvider = memberState('chosenReportPeriod', (ref) =>
  periodOf('last30', ref.read(clockProvider)(), ref.watch(shopZoneProvider)),
);

/** The period of all reports. It moves on at midnight in the shop's time zone. */
export const reportPeriodProvider = service(
  'reportPeriod',
  (ref) => refreshPeriod(ref.watch(chosenPeriodProvider), ref.watch(nowProvider)),
  { whileWatched: true },
);

/** The chosen filters that a report supports. */
export function filtersOf(
  keys: readonly ReportFilterKey[],
  chosen: ChosenFilters = {},
  period: Period,
): ReportFilters {
  const taken = Object.entries(chosen).filter(([key]) => keys.includes(key as ReportFilterKey));
  return { ...Object.fromEntries(taken), period };
}
