import { permissions } from '#core/auth/permissions.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { ReportViewer } from '../data/report/report.ts';

/** Who a report is for, for tests: the owner, but for what the facts say. */
export function someReportViewer(facts: Partial<ReportViewer> & Pick<ReportViewer, 'now'>): ReportViewer {
  return { ...someViewer(facts), may: new Set(permissions), ...facts };
}
