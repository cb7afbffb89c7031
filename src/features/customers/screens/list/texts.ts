/*
 * Gives the wording of the customer list in French, English and Arabic. The position of an
 * argument decides its language, so a new text must keep this order. Words shared with other
 * screens are passed on from the common words and the customer texts, so one import is enough
 * here.
 */
import { text } from '#core/l10n/text.ts';

export { balance, name, repairs } from '#core/l10n/words.ts';
export { lastVisit, tags } from '../../texts.ts';

export const searchHint = text(
  'Rechercher un nom ou un numéro…',
  'Search a name or number…',
  'ابحث عن اسم أو رقم…',
);
export const loadFailed = text(
  'Impossible de charger les clients.',
  'Could not load the customers.',
  'تعذّر تحميل الزبائن.',
);
export const noCustomers = text('Aucun client pour le moment', 'No customers yet', 'لا يوجد زبائن بعد');
export const noCustomersHint = text(
  'Vos clients apparaîtront ici dès la première réparation.',
  'Your customers will appear here after the first repair.',
  'سيظهر زبائنك هنا بمجرد تسجيل أول إصلاح.',
);
export const withDebt = text('Avec dette', 'With debt', 'عليهم دين');
export const activeCase = text('Avec réparation en cours', 'With repair in progress', 'لديهم إصلاح جارٍ');
export const blacklisted = text('Liste noire', 'Blacklist', 'القائمة السوداء');
export const phones = text('Téléphone(s)', 'Phone(s)', 'الهاتف');
export const totalSpent = text('Total dépensé', 'Total spent', 'إجمالي الإنفاق');
