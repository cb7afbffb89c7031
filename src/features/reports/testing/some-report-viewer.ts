import { permissions } from '#core/auth/permissions.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { ReportViewer } from '../data/report/report.ts';

/** A reader of reports for tests: the owner, unless `facts` say otherwise. */
export function someReportViewer(facts: Partial<ReportViewer> & Pick<ReportViewer, 'now'>): ReportViewer {
  return { ...someViewer(facts), may: new Set(permissions), ...facts };
}
