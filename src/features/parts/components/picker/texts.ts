/*
 * Holds the wording that the picker's components share, in French, English and Arabic. Names in
 * braces are filled in through `t`, so they must be the same in all three languages.
 */
import { text } from '#core/l10n/text.ts';

export const searchOrScanPart = text(
  'Scanner ou chercher une pièce',
  'Scan or search a part',
  'امسح رمز قطعة أو ابحث عنها',
);
/**
 * Stands below the search field as long as the form has no error, which takes its place.
 */
export const enterAddsFirst = text(
  'Entrée ajoute la première pièce trouvée.',
  'Enter adds the first match.',
  'مفتاح Enter يضيف أول قطعة في النتائج.',
);
export const noPartChosen = text(
  'Ajoutez au moins une pièce (scan ou recherche).',
  'Add at least one part (scan or search).',
  'أضف قطعة واحدة على الأقل (بالمسح أو البحث).',
);
export const noPartFound = text('Aucune pièce trouvée.', 'No part found.', 'لم يتم العثور على أي قطعة.');
export const unknownCode = text('Code inconnu : {code}', 'Unknown code: {code}', 'رمز غير معروف: {code}');
export const inStock = text('{quantity} en stock', '{quantity} in stock', '{quantity} في المخزون');
export const removePart = text('Retirer {name}', 'Remove {name}', 'إزالة {name}');
