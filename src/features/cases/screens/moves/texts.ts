/*
 * Holds the wording shared by the moves of a repair from one status to another: titles, results,
 * failures and the reasons why a move is refused. The languages come in the order French, English,
 * Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const moveTitle = text('Déplacer {reference} vers…', 'Move {reference} to…', 'نقل {reference} إلى…');
export const priceIsFixed = text(
  'Le prix convenu de {amount} ne change plus ensuite',
  'The agreed price of {amount} no longer changes after this',
  'لا يتغيّر السعر المتفق عليه {amount} بعد ذلك',
);
/**
 * The quotation marks belong to the sentence and differ by language, so {status} is to be filled
 * with the bare label.
 */
export const moved = text(
  '{reference} déplacé vers « {status} »',
  '{reference} moved to “{status}”',
  'تم نقل {reference} إلى «{status}»',
);
export const statusReached = text(
  'Réparation {reference} : {status}',
  'Repair {reference}: {status}',
  'الإصلاح {reference}: {status}',
);
export const saved = text('Enregistré', 'Saved', 'تم الحفظ');
export const moveFailed = text(
  'Le déplacement a échoué. Réessayez.',
  'The move failed. Please try again.',
  'فشل النقل. حاول مرة أخرى.',
);
export const changeStatusOf = text(
  'Changer le statut · {reference}',
  'Change status · {reference}',
  'تغيير الحالة · {reference}',
);
/**
 * The minimum of 3 characters is written out in each language of tooShort, so it has to be changed
 * together with the rule it describes.
 */
export const missingPart = {
  explained: text(
    'Une pièce manque — indiquez laquelle et la date prévue.',
    'A part is missing — say which one and the expected date.',
    'قطعة ناقصة — حدّد القطعة والتاريخ المتوقع.',
  ),
  name: text('Pièce manquante', 'Missing part', 'القطعة الناقصة'),
  tooShort: text(
    "Indiquez la pièce attendue ou une note d'au moins 3 caractères.",
    'Name the awaited part or write a note of at least 3 characters.',
    'حدّد القطعة المنتظرة أو اكتب ملاحظة من 3 أحرف على الأقل.',
  ),
};
export const notSaved = text(
  "Impossible d'enregistrer. Réessayez.",
  "Couldn't save. Try again.",
  'تعذّر الحفظ. أعد المحاولة.',
);
/**
 * Here {status} is the step in between that findCaseTransition names, not the status that was
 * asked for.
 */
export const goThroughFirst = text(
  "Passez d'abord par « {status} »",
  'Go through “{status}” first',
  'يجب المرور أولًا بـ «{status}»',
);
/**
 * Here {status} is where the repair stands now, not where it was meant to go.
 */
export const notPossibleFrom = text(
  'Impossible depuis « {status} »',
  'Not possible from “{status}”',
  'غير ممكن انطلاقًا من «{status}»',
);
