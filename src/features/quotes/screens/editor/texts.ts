/*
 * Holds the wording of the quote editor in French, English and Arabic, in that order of arguments.
 * The constants are language-neutral: a component passes one to `t`, which gives the text to show.
 * A name in braces is a placeholder, and it must be spelled alike in all three languages and match
 * the key that the caller passes.
 */
import { text } from '#core/l10n/text.ts';

export const editQuote = text('Modifier le devis', 'Edit quote', 'تعديل عرض السعر');
/**
 * `Correction` fills in `number`: for a quote numbered 12 the English title reads “Edit quote ·
 * 12”.
 */
export const editNumber = text(
  'Modifier le devis · {number}',
  'Edit quote · {number}',
  'تعديل عرض السعر · {number}',
);
export const saveQuote = text('Enregistrer le devis', 'Save quote', 'حفظ عرض السعر');
/**
 * Shared by `useNewQuote` and `useCorrection` as their message for a failed save, so the wording
 * has to suit both creating and changing.
 */
export const notSaved = text(
  "Impossible d'enregistrer le devis. Réessayez.",
  'Could not save the quote. Try again.',
  'تعذّر حفظ عرض السعر. حاول مرة أخرى.',
);

export const total = text('Total', 'Total', 'المجموع');

export const pickACustomer = text('Choisir un client', 'Pick a customer', 'اختيار زبون');
export const passingCustomer = text('Client de passage', 'Walk-in customer', 'زبون عابر');
export const customerIsOptional = text(
  'Facultatif : un devis peut rester sans client.',
  'Optional: a quote can have no customer.',
  'اختياري: يمكن أن يبقى العرض بدون زبون.',
);
export const removeCustomer = text('Retirer le client', 'Remove the customer', 'إزالة الزبون');
/**
 * `TermsFields` uses this twice, as the visible label of the group and as the label of the choice
 * inside it.
 */
export const priceTier = text('Tarif', 'Tier', 'التسعيرة');

export const addDevice = text('Ajouter un appareil', 'Add a device', 'إضافة جهاز');
export const deviceNumber = text('Appareil {n}', 'Device {n}', 'الجهاز {n}');
export const deviceSubtotal = text('Sous-total appareil', 'Device subtotal', 'المجموع الفرعي للجهاز');
export const brand = text('Marque', 'Brand', 'العلامة');
export const model = text('Modèle', 'Model', 'الطراز');
export const remove = text('Retirer {name}', 'Remove {name}', 'إزالة {name}');

export const partsAndLines = text('Pièces et lignes', 'Parts and lines', 'القطع والأسطر');
/**
 * Stands above the counter lines in `QuoteForm`, to set them apart from the lines that belong to a
 * device.
 */
export const whatCounterItemsAre = text(
  'Articles vendus sans réparation (verre trempé, coque…).',
  'Items sold without a repair (screen protector, case…).',
  'مواد تُباع دون إصلاح (زجاج واقٍ، غطاء…).',
);
/**
 * Both the button that opens the part picker and the title of that picker, so a change shows in
 * the two places.
 */
export const stockPart = text('Pièce du stock', 'Stock part', 'قطعة من المخزون');
export const freeLine = text('Ligne libre', 'Free line', 'سطر حر');
export const quantity = text('Quantité', 'Quantity', 'الكمية');
export const price = text('Prix', 'Price', 'السعر');
export const toOrder = text('Rupture — à commander', 'Out of stock — to order', 'نفاد — يجب الطلب');
export const priceMissing = text(
  'Saisissez le prix de {name}.',
  'Enter the price of {name}.',
  'أدخل سعر {name}.',
);

/**
 * `quantity` arrives already formatted for the language, as text and not as a bare number.
 */
export const inStock = text('{quantity} en stock', '{quantity} in stock', '{quantity} في المخزون');
/**
 * Takes the place of `inStock` for a part whose stock is not tracked, so no quantity is shown for
 * it.
 */
export const stockNotTracked = text('Stock non suivi', 'Stock not tracked', 'مخزون غير متتبَّع');

export const discount = text('Remise', 'Discount', 'تخفيض');
export const editDiscount = text('Modifier la remise', 'Edit discount', 'تعديل التخفيض');
export const discountOn = text('Remise sur {device}', 'Discount on {device}', 'تخفيض على {device}');
/**
 * Labels the discount button of the whole quote and also titles what it opens; `editQuoteDiscount`
 * is the button's other label.
 */
export const quoteDiscount = text('Remise sur le devis', 'Quote discount', 'تخفيض على العرض');
export const editQuoteDiscount = text(
  'Modifier la remise du devis',
  'Edit the quote discount',
  'تعديل تخفيض العرض',
);

/** Shown when an unfinished quote is opened again. */
export const pricesHaveChanged = text(
  'Brouillon restauré, aux prix actuels du catalogue : certains ont changé.',
  'Draft restored, at the current catalogue prices: some have changed.',
  'تمت استعادة المسودة بأسعار الكتالوج الحالية: تغيّر بعضها.',
);
