/*
 * Holds the wording of the dialog that offers new prices for a repair, in French, English and
 * Arabic, in that order. The dialog fills {reference} and {price} by name, so those must stay the
 * same in all three.
 */
import { text } from '#core/l10n/text.ts';

export { note, reason } from '#core/l10n/words.ts';
export { withAllBesides } from '../../diagnosis/texts.ts';

export const title = text(
  'Nouvelle version du devis · {reference}',
  'New quote version · {reference}',
  'نسخة جديدة من عرض السعر · {reference}',
);
export const saveVersion = text('Enregistrer la version', 'Save version', 'حفظ النسخة');
export const currentPrice = text('Prix actuel : {price}', 'Current price: {price}', 'السعر الحالي: {price}');
export const newPrice = text('Nouveau prix', 'New price', 'السعر الجديد');
/**
 * checkRequote returns this for the whole list of prices, so the dialog shows it once below the
 * amounts, not under each field.
 */
export const nothingChanged = text(
  'Modifiez au moins un prix pour enregistrer une nouvelle version.',
  'Change at least one price to save a new version.',
  'غيّر سعرًا واحدًا على الأقل لحفظ نسخة جديدة.',
);
export const difference = text('Écart', 'Difference', 'الفرق');
export const newTotal = text('Total modifié', 'Changed total', 'المجموع المعدّل');
export const mustBeApproved = text(
  'Le client doit valider',
  'The customer must approve',
  'على الزبون أن يوافق',
);
export const notSaved = text(
  "Le nouveau devis n'a pas pu être enregistré.",
  'The new quote could not be saved.',
  'تعذّر حفظ عرض السعر الجديد.',
);
