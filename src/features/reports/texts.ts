import { text } from '#core/l10n/text.ts';

export const reports = text('Rapports', 'Reports', 'التقارير');
export const noAccess = text(
  "Vous n'avez pas accès à ce rapport.",
  'You do not have access to this report.',
  'ليست لديك صلاحية الوصول إلى هذا التقرير.',
);
