/*
 * Gathers the report definitions in one object, from whose keys the type of the identifiers, their
 * list and the check of an incoming string are derived, so that a new entry reaches all three.
 */
import { debtsReport } from './debts/debts-report.ts';
import { marginReport } from './margin/margin-report.ts';
import { priceGapReport } from './price-gap/price-gap-report.ts';
import { refusalsReopensReport } from './refusals-reopens/refusals-reopens-report.ts';
import type { Report } from './report/report.ts';
import { revenueReport } from './revenue/revenue-report.ts';
import { statusDurationsReport } from './status-durations/status-durations-report.ts';
import { stockReport } from './stock/stock-report.ts';
import { techniciansReport } from './technicians/technicians-report.ts';
import { topProblemsReport } from './top-problems/top-problems-report.ts';
import { uncollectedReport } from './uncollected/uncollected-report.ts';

/** All reports, in the order in which they are listed. The keys are the last part of their addresses. */
export const reports = {
  revenue: revenueReport,
  stock: stockReport,
  debts: debtsReport,
  margin: marginReport,
  'price-gap': priceGapReport,
  technicians: techniciansReport,
  'status-durations': statusDurationsReport,
  'refusals-reopens': refusalsReopensReport,
  uncollected: uncollectedReport,
  'top-problems': topProblemsReport,
} satisfies Record<string, Report>;

/**
 * `satisfies` checks the entries but keeps their literal keys, so this is a union of the names and
 * not just `string`.
 */
export type ReportId = keyof typeof reports;

/**
 * `Object.keys` is typed as `string[]`, hence the cast. It keeps the order in which the entries
 * are written.
 */
export const reportIds = Object.keys(reports) as ReportId[];

export function isReportId(id: string): id is ReportId {
  // Inherited names such as `toString` are refused, which the `in` operator would accept.
  return Object.hasOwn(reports, id);
}
