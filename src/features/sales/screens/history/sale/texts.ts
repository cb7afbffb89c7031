/*
 * Holds the wording for a single sale and for voiding it, as messages in French, English and
 * Arabic, in that order. A name in braces is filled in when the message is translated, so it has
 * to be spelled alike in all three languages and in the values that the caller passes.
 */
import { text } from '#core/l10n/text.ts';

export const soldBy = text('Vendue par {name}', 'Sold by {name}', 'البائع: {name}');
/**
 * Both values can arrive as empty strings, when a voided sale has no time or reason.
 */
export const voidedFor = text(
  'Annulée le {time} : {reason}',
  'Voided on {time}: {reason}',
  'أُلغي في {time}: {reason}',
);
/**
 * Shown in one banner with a second sentence after a space, so it has to end as a full sentence.
 */
export const onlyToday = text(
  'Seules les ventes du jour peuvent être annulées.',
  "Only today's sales can be voided.",
  'يمكن إلغاء مبيعات اليوم فقط.',
);
/**
 * Shown for a sale with `lacksDevice`, as the banner in its detail view.
 */
export const soldElsewhere = text(
  "L'appareil d'occasion de cette vente était déjà vendu ailleurs. Annulez-la et rendez l'argent au client.",
  'The used device of this sale had already been sold elsewhere. Void it and give the customer their money back.',
  'الجهاز المستعمل في هذا البيع كان قد بيع في مكان آخر. ألغِ البيع وأرجع المال إلى الزبون.',
);
export const lines = text('Articles', 'Items', 'السلع');
export const discount = text('Remise', 'Discount', 'الخصم');
export const notFound = text('Vente introuvable', 'Sale not found', 'البيع غير موجود');

export const voidSale = text('Annuler la vente', 'Void the sale', 'إلغاء البيع');
export const voidQuestion = text(
  'Annuler la vente {number} ?',
  'Void sale {number}?',
  'إلغاء البيع {number}؟',
);
export const voidExplained = text(
  'Ce qui est sorti du stock y revient, chaque paiement est contre-passé et la vente reste visible comme « Annulée ».',
  'What it took from the stock comes back, each payment is reversed and the sale stays visible as “Voided”.',
  'يعود إلى المخزون ما خرج منه، ويُعكس كل دفع ويبقى البيع ظاهرًا كـ«ملغى».',
);
/**
 * `{there}` is the branch that sold, `{here}` the one whose stock receives the items; swapping
 * them reverses the meaning.
 */
export const comesBackHere = text(
  'Vendue dans la succursale {there}. Les articles reviennent dans le stock de {here}.',
  'Sold in the branch {there}. The items come back into the stock of {here}.',
  'بيعت في الفرع {there}. تعود السلع إلى مخزون {here}.',
);
/**
 * These are messages, not strings, so each entry has to be translated before it is shown.
 */
export const usualReasons = [
  text('Erreur de saisie', 'Entry mistake', 'خطأ في الإدخال'),
  text("Le client a changé d'avis", 'Customer changed their mind', 'غيّر الزبون رأيه'),
  text('Article défectueux', 'Faulty item', 'سلعة معيبة'),
];
export const keepSale = text('Garder la vente', 'Keep the sale', 'الإبقاء على البيع');
export const saleVoided = text('Vente annulée', 'Sale voided', 'تم إلغاء البيع');
export const saleNotVoided = text(
  "La vente n'a pas pu être annulée. Réessayez.",
  'The sale could not be voided. Try again.',
  'تعذّر إلغاء البيع. أعد المحاولة.',
);
