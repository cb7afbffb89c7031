/*
 * Declares the stored codes for devices bought second-hand: where a device stands, how its seller
 * was identified and what condition it was in. Only the statuses have a fallback; an unknown
 * document or condition reads as undefined. Codes are stored and labels only shown, so a label can
 * be reworded without touching any rows.
 */
import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/**
 * An unknown status reads as `in_stock`, so code that must not take such a device for one in stock
 * asks `has` before `read`.
 */
export const usedDeviceStatuses = codes(
  {
    in_stock: text('En stock', 'In stock', 'في المخزون'),
    reserved: text('Réservé', 'Reserved', 'محجوز'),
    sold: text('Vendu', 'Sold', 'مُباع'),
    returned_to_seller: text('Rendu au vendeur', 'Returned to seller', 'أُعيد إلى البائع'),
    written_off: text('Mis au rebut', 'Written off', 'مُتلف'),
    seized: text('Saisi', 'Seized', 'محجوز لدى السلطات'),
  },
  'in_stock',
);

export type UsedDeviceStatus = CodeOf<typeof usedDeviceStatuses>;

/** The document by which a seller was identified. */
export const sellerIdTypes = codes({
  national_id: text('Carte nationale', 'National ID card', 'بطاقة التعريف الوطنية'),
  passport: text('Passeport', 'Passport', 'جواز السفر'),
  driving_licence: text('Permis de conduire', 'Driving licence', 'رخصة السياقة'),
  other: text('Autre pièce', 'Other document', 'وثيقة أخرى'),
});

export type SellerIdType = CodeOf<typeof sellerIdTypes>;

/** What is seen on a device that somebody sells to the shop. */
export const usedDeviceConditions = codes({
  scratches: text('Rayures', 'Scratches', 'خدوش'),
  cracked_screen: text('Écran fissuré', 'Cracked screen', 'شاشة مشروخة'),
  dent: text('Bosse', 'Dent', 'انبعاج'),
  good: text('Bon état', 'Good condition', 'حالة جيدة'),
  back_cover_broken: text('Dos cassé', 'Broken back cover', 'غطاء خلفي مكسور'),
  bent_frame: text('Châssis tordu', 'Bent frame', 'إطار ملتوٍ'),
  water_damage: text('Oxydation', 'Water damage', 'أكسدة'),
  missing_buttons: text('Boutons manquants', 'Missing buttons', 'أزرار مفقودة'),
  no_power: text("Ne s'allume pas", 'Does not power on', 'لا يشتغل'),
});
