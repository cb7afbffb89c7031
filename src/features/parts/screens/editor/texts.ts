/*
 * Holds the wording of the part editor, each text in French, English and Arabic, in that order.
 * The form sections, checkPart and savePart pick a text here, and it is put into the member's
 * language where it is shown. Names in braces are placeholders: they must be the same in all three
 * languages and match the keys that the caller passes.
 */
import { text } from '#core/l10n/text.ts';

/**
 * True of new parts only: checkPart refuses an empty SKU once the part is stored.
 */
export const skuHint = text(
  'Laissez vide pour la générer.',
  'Leave empty to generate it.',
  'اتركه فارغًا لتوليده تلقائيًا.',
);
export const scanBarcode = text('Scanner le code-barres', 'Scan the barcode', 'مسح الرمز الشريطي ضوئيًا');
export const generate = text('Générer', 'Generate', 'توليد');
export const openPriceHint = text(
  'Le prix est saisi à chaque utilisation (réparation, vente, devis).',
  'The price is typed each time (repair, sale, quote).',
  'يُدخَل السعر عند كل استعمال (إصلاح، بيع، عرض سعر).',
);
/**
 * PriceOfMode fills in amount with money that is already formatted, currency included.
 */
export const sellPriceIs = text('Prix de vente : {amount}', 'Sell price: {amount}', 'سعر البيع: {amount}');
export const marginIs = text('Marge {percent}', 'Margin {percent}', 'الهامش {percent}');
/**
 * Shown under both the semi-wholesale and the wholesale price. Left empty, they are saved as null,
 * not as 0.
 */
export const priceTierHint = text(
  'Vide : vendu au prix de vente.',
  'Empty: sold at the retail price.',
  'فارغ: يُباع بسعر البيع.',
);
export const notSet = text('Non précisée', 'Not set', 'غير محددة');
/**
 * A pack size is required, and partOf falls back to the same 1 that is explained here.
 */
export const packQtyHint = text(
  "1 = vendue à l'unité. Sert à entrer le stock en lots.",
  '1 = sold singly. Used to enter stock in packs.',
  '1 = تُباع بالقطعة. تُستخدم لإدخال المخزون بالعبوات.',
);
export const trackStock = text('Suivre le stock', 'Track stock', 'تتبّع المخزون');
export const trackStockHint = text(
  "Désactivez-le pour un consommable ou un service : pas de quantité, d'alerte ni d'inventaire.",
  'Turn it off for a consumable or a service: no quantity, alert or count.',
  'عطّله للمستهلكات أو الخدمات: بلا كمية ولا تنبيه ولا جرد.',
);
export const reorderQty = text('Quantité à commander', 'Reorder quantity', 'كمية الطلب');
export const reorderQtyHint = text(
  'Vide : calculée depuis le seuil.',
  'Empty: computed from the threshold.',
  'اتركها فارغة لحسابها من حد التنبيه.',
);
export const initialQty = text('Quantité initiale', 'Initial quantity', 'الكمية الأولية');
export const initialQtyHint = text(
  "Enregistrée comme stock initial au prix d'achat.",
  'Recorded as initial stock at the buy price.',
  'تُسجّل كمخزون أولي بسعر الشراء.',
);
/**
 * The bounds repeat those in checkPart, where 1,000% is written as 100,000. Change them together.
 */
export const wrongMargin = text(
  'Saisissez une marge entre 0 et 1 000 %.',
  'Enter a margin from 0 to 1,000%.',
  'أدخل هامشًا بين 0 و1000 %.',
);

export const partSaved = text('Pièce enregistrée', 'Part saved', 'تم حفظ القطعة');
export const partNotSaved = text(
  "Impossible d'enregistrer la pièce.",
  'Could not save the part.',
  'تعذّر حفظ القطعة.',
);
/**
 * Replaces partSaved when only the photo failed, so it has to say that the part itself was kept.
 */
export const photoNotSent = text(
  "La pièce est enregistrée, mais la photo n'a pas pu être envoyée.",
  'The part is saved, but the photo could not be sent.',
  'تم حفظ القطعة، لكن تعذّر إرسال الصورة.',
);

export const stopTracking = text(
  'Arrêter le suivi du stock ?',
  'Stop tracking the stock?',
  'إيقاف تتبّع المخزون؟',
);
/**
 * The quantity arrives as text, formatted for the member's language by stopTracking.
 */
export const stockWillBeReset = text(
  'Le stock ({quantity}) sera remis à zéro.',
  'The stock ({quantity}) will be reset to zero.',
  'سيُصفَّر المخزون ({quantity}).',
);
export const resetStock = text('Remettre à zéro', 'Reset to zero', 'تصفير المخزون');
/**
 * Shown instead of the question when the member is offline and the stock is not 0.
 */
export const stopTrackingOffline = text(
  "Arrêter le suivi d'une pièce en stock nécessite une connexion. Réessayez une fois en ligne.",
  'Stopping the stock tracking of a part in stock needs a connection. Try again once online.',
  'إيقاف تتبّع قطعة لها مخزون يحتاج إلى الإنترنت. أعد المحاولة عند الاتصال بالإنترنت.',
);

export const photo = {
  title: text('Photo', 'Photo', 'الصورة'),
  ofPart: text('Photo de la pièce', 'Part photo', 'صورة القطعة'),
  none: text('Aucune photo', 'No photo', 'لا توجد صورة'),
  take: text('Prendre une photo', 'Take a photo', 'التقاط صورة'),
  choose: text('Choisir une photo', 'Choose a photo', 'اختيار صورة'),
  hint: text(
    "JPEG, PNG ou WebP. Envoyée à l'enregistrement.",
    'JPEG, PNG or WebP. Sent when you save.',
    'JPEG أو PNG أو WebP. تُرسل عند الحفظ.',
  ),
};

/**
 * checkPart shows tooLong when a typed model cannot be turned into a brand and a model, so it also
 * explains the expected order.
 */
export const compatible = {
  hint: text(
    'Marque puis modèle, par exemple « Apple iPhone 13 Pro ».',
    'Brand then model, e.g. “Apple iPhone 13 Pro”.',
    'العلامة ثم الطراز، مثل «Apple iPhone 13 Pro».',
  ),
  tooLong: text(
    'Marque (60 caractères max.) puis modèle (80 max.).',
    'Brand (60 characters max) then model (80 max).',
    'العلامة (60 حرفًا كحد أقصى) ثم الطراز (80 كحد أقصى).',
  ),
};
