/*
 * Holds the words of the quote actions in French, English and Arabic, given in that order. Names
 * in braces are placeholders that the caller fills, so each must be spelled alike in the three
 * languages and in the call: `Extend {number}` needs `{ number }`. Some texts state rules that are
 * enforced elsewhere, and have to change together with them.
 */
import { text } from '#core/l10n/text.ts';

export const openQuote = text('Ouvrir le devis', 'Open the quote', 'فتح عرض السعر');
export const sendByWhatsApp = text('Envoyer par WhatsApp', 'Send by WhatsApp', 'إرسال عبر واتساب');
export const phoneMissing = text(
  "Ajoutez un téléphone au devis pour l'envoyer.",
  'Add a phone to the quote to send it.',
  'أضف رقم هاتف إلى العرض لإرساله.',
);
/** `{name}` is empty or begins with a blank. */
export const hereIsYourQuote = text(
  "Bonjour{name}, voici votre devis {number} : total {total}, valable jusqu'au {day}. Merci de votre confiance.",
  'Hello{name}, here is your quote {number}: total {total}, valid until {day}. Thank you.',
  'مرحبًا{name}، إليك عرض السعر {number}: المجموع {total}، صالح حتى {day}. شكرًا لثقتكم.',
);

export const printNumber = text('Imprimer {number}', 'Print {number}', 'طباعة {number}');
/**
 * A whole sentence, not a flag: `quotePaper` passes it to the printing code as `duplicateNote`.
 */
export const isDuplicate = text(
  'Déjà imprimé : cette copie portera la mention DUPLICATA.',
  'Already printed: this copy will say DUPLICATA.',
  'طُبع من قبل: ستحمل هذه النسخة عبارة «نسخة مكررة».',
);

export const extend = text('Prolonger', 'Extend', 'تمديد');
export const extendNumber = text('Prolonger {number}', 'Extend {number}', 'تمديد {number}');
export const newValidityDate = text(
  'Nouvelle date de validité',
  'New validity date',
  'تاريخ الصلاحية الجديد',
);

/**
 * This and `noteRefusal` name the actions. `accepted` and `refused` are the titles of the two
 * cards in the dialog that they open.
 */
export const noteAcceptance = text("Noter l'accord", 'Note the acceptance', 'تسجيل الموافقة');
export const noteRefusal = text('Noter le refus', 'Note the refusal', 'تسجيل الرفض');
export const accepted = text('Accepté', 'Accepted', 'مقبول');
export const refused = text('Refusé', 'Refused', 'مرفوض');
/**
 * Names the group of radio buttons for screen readers. It is an `aria-label` and can't be seen on
 * the screen.
 */
export const customerAnswer = text('Réponse du client', 'Customer answer', 'ردّ الزبون');
export const answerToNumber = text(
  'Réponse du client · {number}',
  'Customer answer · {number}',
  'ردّ الزبون · {number}',
);
export const saveAnswer = text('Enregistrer la réponse', 'Save the answer', 'حفظ الرد');
export const customerAccepts = text(
  'Le client accepte le devis',
  'The customer accepts the quote',
  'الزبون يقبل العرض',
);
export const customerRefuses = text(
  'Le client refuse le devis',
  'The customer refuses the quote',
  'الزبون يرفض العرض',
);
export const howTheyAnswered = text(
  'Comment le client a répondu',
  'How the customer answered',
  'كيف ردّ الزبون',
);
/**
 * The label of the channel `visit`. The other channels use the shared contact labels.
 */
export const inPerson = text('Sur place', 'In person', 'في المحل');
export const refusalReason = text('Motif du refus', 'Refusal reason', 'سبب الرفض');
/**
 * The placeholder of the reason field, which is shown for a refusal only and may stay empty.
 */
export const optional = text('Facultatif', 'Optional', 'اختياري');
/**
 * Shown in the dialog while acceptance is chosen. It is only advice: the dialog itself opens
 * neither a repair nor a sale.
 */
export const nextIsWork = text(
  "Ensuite : enregistrez la réparation quand l'appareil arrive, ou la vente au comptoir.",
  'Next: record the repair when the device comes in, or the sale at the counter.',
  'بعد ذلك: سجّل الإصلاح عند وصول الجهاز، أو البيع في المحل.',
);
/**
 * Takes the place of `nextIsWork` once refusal is chosen. It promises reopening, so it has to
 * agree with what `offersQuoteAction` allows for a refused quote.
 */
export const nextIsReopening = text(
  'Ensuite : le devis pourra être rouvert ou dupliqué.',
  'Next: the quote can be reopened or duplicated.',
  'بعد ذلك: يمكن إعادة فتح العرض أو نسخه.',
);

export const reopen = text('Rouvrir', 'Reopen', 'إعادة الفتح');
/**
 * Used twice: as the label of the action and on the button that confirms it.
 */
export const cancelQuote = text('Annuler le devis', 'Cancel the quote', 'إلغاء العرض');
export const cancelNumber = text('Annuler {number}', 'Cancel {number}', 'إلغاء {number}');
export const staysCancelled = text(
  'Le devis reste dans la liste avec le statut « Annulé ».',
  'The quote stays in the list as “Cancelled”.',
  'يبقى العرض في القائمة بحالة «ملغى».',
);
/**
 * The way out of both the cancel and the delete dialog. With “Cancel” there, the button beside
 * “Cancel the quote” would be ambiguous.
 */
export const keep = text('Garder', 'Keep', 'الإبقاء');

export const duplicateNumber = text('Dupliquer {number}', 'Duplicate {number}', 'نسخ {number}');
/**
 * Describes the copy as the dialog first offers it, with the box for `keepPrices` not ticked.
 */
export const whatACopyIs = text(
  'Un nouveau brouillon est créé avec les mêmes appareils et lignes, aux prix actuels du catalogue.',
  'A new draft is created with the same devices and lines, at current catalogue prices.',
  'تُنشأ مسودة جديدة بالأجهزة والأسطر نفسها، بأسعار الكتالوج الحالية.',
);
export const keepPrices = text(
  "Garder les prix du devis d'origine",
  'Keep the original quote prices',
  'الإبقاء على أسعار العرض الأصلي',
);

export const deleteNumber = text('Supprimer {number}', 'Delete {number}', 'حذف {number}');
/**
 * Tells the user a rule that `askToDeleteQuote` doesn't check itself.
 */
export const onlyUnprinted = text(
  'Seul un brouillon jamais imprimé peut être supprimé.',
  'Only a draft never printed can be deleted.',
  'لا يمكن حذف إلا مسودة لم تُطبع قط.',
);

export const createRepair = text('Créer la réparation', 'Create the repair', 'إنشاء الإصلاح');
export const chargeAtCounter = text('Encaisser au comptoir', 'Charge at the counter', 'التحصيل في المحل');
export const comingSoon = text('Bientôt disponible', 'Coming soon', 'قريبًا');
