// For the data and screens of other features, and for the server. Loads no screens.

// Also used by the server.

export { describeFilters } from './export/describe-filters.ts';
export { reportDocument } from './export/report-document.ts';
export { readReportQuery } from './export/report-query.ts';
export { reportSheets } from './export/report-sheets.ts';
export type { ReportViewer } from './report/report.ts';
export { isReportId, reports } from './reports.ts';
