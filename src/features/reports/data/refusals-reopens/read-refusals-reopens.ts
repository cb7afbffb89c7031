/*
 * Turns the quality events into rates for the whole period, for each of twelve months, and by
 * technician and category. The events are read once, over a range wide enough for both the period
 * and the trend, and then divided in memory. `ratesOf` calculates every group from its own events,
 * so no rate is an average of other rates.
 */
import type { Reader } from '#core/db/database.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Day } from '#core/time/day.ts';
import { periodBounds } from '#core/time/period.ts';
import { readCategoryNames, readTechnicianNames } from '../names.ts';
import type { ReportFilters } from '../report/filters.ts';
import { percentageOf } from '../report/percentage.ts';
import type { ReportViewer } from '../report/report.ts';
import { timeBuckets } from '../time-buckets.ts';
import { totalsBy } from '../totals-by.ts';
import { listQualityEvents, type QualityEvent } from './quality-events.ts';

/**
 * `total`, `byTechnician` and `byCategory` cover the chosen period, while `trend` may reach back
 * further.
 */
export interface Quality {
  readonly total: QualityRates;
  /** The last twelve months, the oldest first. */
  readonly trend: readonly (QualityRates & { readonly month: Day })[];
  readonly byTechnician: readonly (QualityRates & { readonly name: string | null })[];
  readonly byCategory: readonly (QualityRates & { readonly name: Text | null })[];
}

/**
 * Rates are in basis points, so 2,500 is 25%. They are null if there was nothing to compare with.
 */
export interface QualityRates {
  readonly quoteDecisions: number;
  readonly quoteRefusals: number | null;
  readonly itemRefusals: number | null;
  /**
   * Relative to all decided devices, including those that cannot be repaired. `itemRefusals`
   * leaves these out.
   */
  readonly notRepairable: number | null;
  readonly delivered: number;
  /** Relative to the deliveries in the same time. The same applies to reopenings under warranty. */
  readonly reopens: number | null;
  readonly warrantyReturns: number | null;
}

const MONTHS = 12;

/**
 * How often customers refuse offers, and how often repairs are reopened. Undefined if nothing happened in the period.
 */
export async function readRefusalsReopens(
  read: Reader,
  viewer: ReportViewer,
  filters: ReportFilters,
): Promise<Quality | undefined> {
  const { period } = filters;
  // The month in which the period ends is one of the twelve, so the trend starts eleven months
  // before it.
  const trendDays = { ...period, from: monthsBefore(period.to, MONTHS - 1) };
  // Days are written as year, month and day, so sorting them as texts puts the earlier one first.
  const [from = period.from] = [period.from, trendDays.from].sort();
  const events = await listQualityEvents(read, viewer, { ...period, from }, filters);
  // This looks at the widened range. A quiet period after busier months still gives a result, with
  // null rates in `total` and the earlier months in `trend`.
  if (events.length === 0) return undefined;

  const { start } = periodBounds(period);
  // A lower bound is enough, because both ranges end on the same day.
  const ofPeriod = events.filter(({ at }) => at >= start);
  const { keys, keyOf } = timeBuckets(trendDays, 'month');
  // An event with two categories counts once in each, so the rows can add up to more than the
  // total. An event without a category goes to null instead of being lost.
  const ofCategories = ofPeriod.flatMap(({ categoryIds, ...event }) =>
    (categoryIds.length > 0 ? categoryIds : [null]).map((categoryId) => ({ ...event, categoryId })),
  );
  return {
    total: ratesOf(ofPeriod),
    trend: keys.map((month) => ({ month, ...ratesOf(events.filter(({ at }) => keyOf(at) === month)) })),
    byTechnician: totalsBy(ofPeriod, ({ technicianId }) => technicianId, ratesOf, {
      named: await readTechnicianNames(read, viewer),
      largest: ['delivered', 'quoteDecisions'],
    }),
    byCategory: totalsBy(ofCategories, ({ categoryId }) => categoryId, ratesOf, {
      named: await readCategoryNames(read, viewer),
      largest: ['delivered', 'quoteDecisions'],
    }),
  };
}

/** The first day of an earlier month. */
function monthsBefore(day: Day, months: number): Day {
  const [year, month] = day.split('-').map(Number);
  // `Date.UTC` carries negative months into the year before: 2026-03-09 less 11 months gives month
  // index -9, which is 2025-04-01.
  return new Date(Date.UTC(year!, month! - 1 - months, 1)).toISOString().slice(0, 10);
}

function ratesOf(events: readonly Pick<QualityEvent, 'kind' | 'isBad'>[]): QualityRates {
  const count = (kind: QualityEvent['kind']) => events.filter((event) => event.kind === kind).length;
  const bad = (kind: QualityEvent['kind']) =>
    events.filter((event) => event.kind === kind && event.isBad).length;
  // `item` holds only accepted and refused devices. With 3 accepted, 1 refused and 1 not
  // repairable, `itemRefusals` is 1 of 4 (2,500) and `notRepairable` is 1 of 5 (2,000).
  const [answers, notRepairable, delivered] = [count('item'), count('not_repairable'), count('delivered')];
  // Reopenings count by their own date, not by that of the delivery before them. Two reopenings
  // and one delivery in a period therefore give 20,000, which is 200%.
  return {
    quoteDecisions: count('quote'),
    quoteRefusals: percentageOf(bad('quote'), count('quote')),
    itemRefusals: percentageOf(bad('item'), answers),
    notRepairable: percentageOf(notRepairable, answers + notRepairable),
    delivered,
    reopens: percentageOf(count('reopened'), delivered),
    warrantyReturns: percentageOf(bad('reopened'), delivered),
  };
}
