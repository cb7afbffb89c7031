/*
 * Wording for looking up a repair by camera or typed reference, each entry in French, English and
 * Arabic.
 */
import { text } from '#core/l10n/text.ts';

export { customers, repairs } from '#core/l10n/words.ts';

export const hint = text(
  "Visez l'étiquette ou le QR du reçu, ou tapez une référence.",
  'Point the camera at the label or the receipt QR, or type a reference.',
  'وجّه الكاميرا نحو الملصق أو رمز QR في الوصل، أو اكتب مرجعًا.',
);
export const searching = text('Recherche…', 'Searching…', 'جارٍ البحث…');
export const results = text('Résultats de recherche', 'Search results', 'نتائج البحث');
/**
 * `{code}` has to be spelled the same in each of the three languages, as the caller fills it in by
 * that name.
 */
export const nothingFound = text(
  'Aucune réparation trouvée pour {code}',
  'No repair found for {code}',
  'لم يتم العثور على أي إصلاح لـ {code}',
);

export const closedTitle = text(
  'Réparation {reference} clôturée',
  'Repair {reference} is closed',
  'الإصلاح {reference} مغلق',
);
