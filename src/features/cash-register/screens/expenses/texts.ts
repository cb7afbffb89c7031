/*
 * Wordings for the expenses screen, each given to `text` in the same order: French, English,
 * Arabic. The order carries the meaning, since nothing else marks the language of a string;
 * swapping two arguments would show a sentence to readers of another language.
 */
import { text } from '#core/l10n/text.ts';

export const notLoaded = text(
  "Les dépenses n'ont pas pu être chargées. Réessayez.",
  'Expenses could not be loaded. Try again.',
  'تعذّر تحميل المصاريف. أعد المحاولة.',
);
export const noExpense = text(
  'Aucune dépense ce mois-ci',
  'No expense this month',
  'لا توجد مصاريف هذا الشهر',
);
export const whatToRecord = text(
  "Enregistrez le loyer, l'électricité, les achats de pièces… pour suivre vos sorties.",
  'Record rent, electricity, parts purchases… to follow your spending.',
  'سجّل الإيجار والكهرباء وشراء قطع الغيار… لمتابعة مصاريفك.',
);
export const showVoided = text(
  'Afficher les dépenses annulées',
  'Show voided expenses',
  'عرض المصاريف الملغاة',
);
export const monthTotals = text('Totaux du mois', 'Month totals', 'إجماليات الشهر');
export const monthTotal = text('Total du mois', 'Month total', 'إجمالي الشهر');
export const periodTotal = text('Total de la période', 'Period total', 'مجموع الفترة');
