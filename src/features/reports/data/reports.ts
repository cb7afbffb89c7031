import { debtsReport } from './debts/debts-report.ts';
import type { Report } from './report/report.ts';
import { revenueReport } from './revenue/revenue-report.ts';
import { topProblemsReport } from './top-problems/top-problems-report.ts';

/** All reports by the last word of their address, in the order in which they are offered. */
export const reports = {
  revenue: revenueReport,
  debts: debtsReport,
  'top-problems': topProblemsReport,
} satisfies Record<string, Report>;

export type ReportId = keyof typeof reports;

export const reportIds = Object.keys(reports) as ReportId[];

export function isReportId(id: string): id is ReportId {
  return Object.hasOwn(reports, id);
}
