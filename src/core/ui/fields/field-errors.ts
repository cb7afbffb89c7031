import { text } from '#core/l10n/text.ts';

// What any form says of a value that is missing or cannot be read.

export const fieldRequired = text('Ce champ est obligatoire.', 'This field is required.', 'هذا الحقل مطلوب.');
export const invalidAmount = text('Montant invalide.', 'Invalid amount.', 'مبلغ غير صالح.');
export const notWholeNumber = text(
  'Saisissez un nombre entier.',
  'Enter a whole number.',
  'أدخل عددًا صحيحًا.',
);
