/*
 * Holds the wording for the reports' title and empty states, each text in French, English and
 * Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const reports = text('Rapports', 'Reports', 'التقارير');
export const noAccess = text(
  "Vous n'avez pas accès à ce rapport.",
  'You do not have access to this report.',
  'ليست لديك صلاحية الوصول إلى هذا التقرير.',
);
export const nothingFound = text(
  'Aucune donnée pour ces filtres.',
  'No data for these filters.',
  'لا توجد بيانات مطابقة لعوامل التصفية هذه.',
);
