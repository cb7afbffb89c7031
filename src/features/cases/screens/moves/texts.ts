import { text } from '#core/l10n/text.ts';

export const moveTitle = text('Déplacer {reference} vers…', 'Move {reference} to…', 'نقل {reference} إلى…');
export const moved = text(
  '{reference} déplacé vers « {status} »',
  '{reference} moved to “{status}”',
  'تم نقل {reference} إلى «{status}»',
);
export const moveFailed = text(
  'Le déplacement a échoué. Réessayez.',
  'The move failed. Please try again.',
  'فشل النقل. حاول مرة أخرى.',
);
export const goThroughFirst = text(
  "Passez d'abord par « {status} »",
  'Go through “{status}” first',
  'يجب المرور أولًا بـ «{status}»',
);
export const notPossibleFrom = text(
  'Impossible depuis « {status} »',
  'Not possible from “{status}”',
  'غير ممكن انطلاقًا من «{status}»',
);
