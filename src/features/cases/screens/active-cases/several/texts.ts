import { text } from '#core/l10n/text.ts';

export const newStatus = text('Nouveau statut', 'New status', 'الحالة الجديدة');
export const updating = text(
  'Mise à jour {done}/{total}…',
  'Updating {done}/{total}…',
  'جارٍ التحديث {done}/{total}…',
);
export const noneMoves = text(
  'Aucun changement de statut direct possible pour cette sélection.',
  'No direct status change is possible for this selection.',
  'لا يمكن تغيير الحالة مباشرة لهذا التحديد.',
);
export const summary = text(
  'Mises à jour : {ok} · Refusées : {refused}',
  '{ok} updated · {refused} refused',
  'تم تحديثها: {ok} · مرفوضة: {refused}',
);
export const outcomes = {
  ok: text('Mise à jour', 'Updated', 'تم التحديث'),
  notAllowed: text(
    'Transition non autorisée depuis « {status} ».',
    'Not allowed from “{status}”.',
    'انتقال غير مسموح به من «{status}».',
  ),
};
/** For errors that have no words of their own. */
export const failed = text(
  "Le changement n'a pas pu être enregistré.",
  'The change could not be saved.',
  'تعذّر حفظ التغيير.',
);
