import { text } from '#core/l10n/text.ts';

export { chooseAnOption as unknownSupplier } from '#core/l10n/words.ts';

export const stillInStock = text(
  'Cette pièce est encore en stock. La masquer quand même ?',
  'This part is still in stock. Hide it anyway?',
  'هذه القطعة لا تزال في المخزون. هل تريد إخفاءها رغم ذلك؟',
);
export const stockWillBeReset = text(
  'Cette pièce est encore en stock. Son stock sera remis à zéro.',
  'This part is still in stock. Its stock will be reset to zero.',
  'هذه القطعة لا تزال في المخزون. سيُصفَّر مخزونها.',
);
export const alreadyUsed = text(
  'Une autre pièce porte déjà ce code.',
  'Another part has this code already.',
  'قطعة أخرى تحمل هذا الرمز بالفعل.',
);
export const wrongNumber = text('Nombre invalide.', 'Invalid number.', 'رقم غير صالح.');
