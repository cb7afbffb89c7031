/*
 * Supplies the expense and register wording that is needed in more than one place, including the
 * answers to a failed save and to a role without access.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

// Words that several screens share. Each screen keeps its own words in a `texts.ts` beside it.

export const expenses = text('Dépenses', 'Expenses', 'المصاريف');
export const newExpense = text('Nouvelle dépense', 'New expense', 'مصروف جديد');
export const cashOut = text('Sortie de caisse', 'Cash out', 'إخراج من الصندوق');
export const voided = text('annulée', 'voided', 'ملغى');
export const receipt = text('Justificatif', 'Receipt', 'الوصل');

/**
 * Does not say which change failed, so it fits any register operation that could not be stored.
 */
export const registerNotSaved = text(
  "L'opération de caisse n'a pas pu être enregistrée. Réessayez.",
  'The cash register change could not be saved. Try again.',
  'تعذّر تسجيل عملية الصندوق. أعد المحاولة.',
);
export const openTheRegister = text('Ouvrir la caisse', 'Open the register', 'فتح الصندوق');
/**
 * The text of the same name in the totals folder has a longer French version, so check which of
 * the two a component imports.
 */
export const openingFloat = text('Fond de caisse', 'Opening float', 'الرصيد الافتتاحي');

export const noAccess = text('Accès réservé', 'Restricted access', 'وصول مقيّد');
export const askForAccess = text(
  'Votre rôle ne donne pas accès à cette page. Demandez au propriétaire de la boutique.',
  'Your role does not give access to this page. Ask the shop owner.',
  'دورك لا يسمح بالوصول إلى هذه الصفحة. اطلب ذلك من مالك الورشة.',
);

/**
 * The titles of an expense's fields, by key. Date and amount come from the shared words and change
 * along with them.
 */
export const expenseTitles = {
  date: words.date,
  label: text('Libellé', 'Label', 'البيان'),
  category: text('Catégorie', 'Category', 'الفئة'),
  method: text('Méthode', 'Method', 'الوسيلة'),
  user: text('Saisi par', 'Entered by', 'أدخله'),
  amount: words.amount,
};
