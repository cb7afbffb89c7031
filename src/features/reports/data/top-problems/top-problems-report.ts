/*
 * Describes the report on frequent problems and models: which right it needs, which filters it
 * offers, and how the result of readTopProblems is laid out in two tables. The columns only pick
 * values, while counting, sorting and the check for reports.financial happen in the reader.
 */
import { text } from '#core/l10n/text.ts';
import { report } from '../report/report.ts';
import { type ReportColumn, table } from '../report/sections.ts';
import { type FrequentModel, type FrequentProblem, readTopProblems } from './read-top-problems.ts';

/**
 * An empty label, from a list entry that is missing, becomes null. averageBilled is undefined for
 * a member without reports.financial, and null if none of the devices has a billed amount.
 */
const problemColumns: readonly ReportColumn<FrequentProblem>[] = [
  { name: 'problem', kind: 'text', value: ({ label }) => label || null },
  { name: 'count', kind: 'count', value: ({ count }) => count, main: true },
  { name: 'share', kind: 'percent', value: ({ share }) => share },
  { name: 'acceptance_rate', kind: 'percent', value: ({ acceptanceRate }) => acceptanceRate },
  { name: 'avg_billed', kind: 'money', value: ({ averageBilled }) => averageBilled },
];

const modelColumns: readonly ReportColumn<FrequentModel>[] = [
  { name: 'brand', kind: 'text', value: ({ brand }) => brand || null },
  { name: 'model', kind: 'text', value: ({ model }) => model || null, inName: true },
  { name: 'count', kind: 'count', value: ({ count }) => count, main: true },
  { name: 'share', kind: 'percent', value: ({ share }) => share },
  { name: 'acceptance_rate', kind: 'percent', value: ({ acceptanceRate }) => acceptanceRate },
  { name: 'top_problems', kind: 'list', value: ({ topProblems }) => topProblems },
];

export const topProblemsReport = report({
  title: text('Pannes et modèles fréquents', 'Top problems and models', 'الأعطال والطُرز الأكثر تكرارًا'),
  description: text(
    "Pannes signalées et modèles les plus reçus, avec le taux d'acceptation.",
    'Most reported problems and most received models, with the acceptance rate.',
    'الأعطال المُبلَّغ عنها والطُرز الأكثر استلامًا، مع نسبة القبول.',
  ),
  needs: ['reports.view'],
  filters: ['period', 'branchId', 'categoryId'],
  read: readTopProblems,
  // Both lists arrive complete and sorted by count, so the rows at the front are the most frequent
  // ones.
  layout: ({ problems, models }) => [
    table(problems, problemColumns, { name: 'problems', bars: 'count', first: 20 }),
    table(models, modelColumns, { name: 'models', first: 20 }),
  ],
});
