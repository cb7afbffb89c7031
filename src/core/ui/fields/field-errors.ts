import { text } from '#core/l10n/text.ts';

// Messages that all forms use for missing or unreadable values.

export const fieldRequired = text('Ce champ est obligatoire.', 'This field is required.', 'هذا الحقل مطلوب.');
export const invalidAmount = text('Montant invalide.', 'Invalid amount.', 'مبلغ غير صالح.');
/** For an amount that may have centimes. */
export const invalidExactAmount = text(
  'Saisissez un montant valide (ex. 2500 ou 2500,50).',
  'Enter a valid amount (e.g. 2500 or 2500.50).',
  'أدخل مبلغًا صحيحًا (مثلًا 2500 أو 2500,50).',
);
export const tooManyCharacters = text(
  'Au plus {count} caractères.',
  'At most {count} characters.',
  'الحد الأقصى لعدد الأحرف: {count}.',
);
export const notWholeNumber = text(
  'Saisissez un nombre entier.',
  'Enter a whole number.',
  'أدخل عددًا صحيحًا.',
);
