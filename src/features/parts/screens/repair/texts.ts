/*
 * Holds the texts of the dialog for adding parts, in French, English and Arabic, and passes on a
 * shared text under the name `chooseOption`. Words in braces are filled in by the caller, so a
 * placeholder needs the same name in all three languages and in the values given with it.
 */
import { text } from '#core/l10n/text.ts';

export { chooseAnOption as chooseOption } from '#core/l10n/words.ts';

export const addParts = text('Ajouter des pièces', 'Add parts', 'إضافة قطع');
export const device = text('Appareil', 'Device', 'الجهاز');
export const searchHint = text(
  'Rechercher ou scanner une pièce',
  'Search or scan a part',
  'ابحث عن قطعة أو امسح رمزها',
);
/**
 * `device` is the brand and model joined by a space, or the brand alone if there is no model.
 */
export const compatibleWith = text(
  'Compatible avec {device}',
  'Compatible with {device}',
  'متوافق مع {device}',
);
export const notLoaded = text(
  'Impossible de charger le catalogue des pièces.',
  'Could not load the parts catalogue.',
  'تعذر تحميل كتالوج القطع.',
);
export const selectedParts = text('Pièces sélectionnées', 'Selected parts', 'القطع المختارة');
/**
 * `quantity` is what is available, already formatted, not how many pieces are missing.
 */
export const notEnough = text(
  'Stock insuffisant ({quantity} dispo.)',
  'Not enough stock ({quantity} available)',
  'مخزون غير كافٍ (المتوفر: {quantity})',
);
/**
 * `checkChoice` returns this together with the name of the part, so the message says which price
 * is missing.
 */
export const enterPrice = text(
  'Saisissez le prix de {name}.',
  'Enter the price of {name}.',
  'أدخل سعر {name}.',
);
export const recordAs = text('Enregistrer comme', 'Record as', 'تسجيل كـ');
export const asPlanned = text('Prévue (diagnostic)', 'Planned (diagnosis)', 'مخططة (عند التشخيص)');
export const asUsed = text(
  'Utilisée (sort du stock)',
  'Used (leaves the stock)',
  'مستعملة (تخرج من المخزون)',
);
export const addingFailed = text("L'ajout a échoué.", 'Adding failed.', 'فشلت الإضافة.');
export const noneFits = text('Aucune pièce compatible.', 'No compatible part.', 'لا توجد قطعة متوافقة.');
export const forOthers = text("Pour d'autres appareils", 'For other devices', 'لأجهزة أخرى');
