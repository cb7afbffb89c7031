/*
 * Presents the time spent in each status as a report with a single table, one row for each status
 * that `readStatusDurations` returns.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table } from '../report/sections.ts';
import { readStatusDurations, type StatusDuration } from './read-status-durations.ts';

/**
 * The reader has already converted the durations to hours, so the values are passed on as they
 * are.
 */
const columns: readonly ReportColumn<StatusDuration>[] = [
  { name: 'status', kind: 'status', value: ({ status }) => status },
  { name: 'segments', kind: 'count', value: ({ stays }) => stays },
  { name: 'avg', kind: 'hours', value: ({ average }) => average },
  { name: 'median', kind: 'hours', value: ({ median }) => median },
  { name: 'p90', kind: 'hours', value: ({ p90 }) => p90 },
];

export const statusDurationsReport = report({
  title: text('Délais par statut', 'Time per status', 'المدد حسب الحالة'),
  description: text(
    'Temps moyen, médian et p90 passé dans chaque statut.',
    'Average, median and p90 time spent in each status.',
    'متوسط المدة المقضية في كل حالة ووسيطها وp90.',
  ),
  needs: ['reports.view'],
  filters: ['period', 'branchId', 'technicianId', 'categoryId'],
  read: readStatusDurations,
  // `median` refers to a column by its name above, so both have to be renamed together.
  layout: (statuses) => [table(statuses, columns, { bars: 'median' })],
});
