/*
 * The words of the contact dialog in French, English and Arabic, in that order. Names in braces
 * are filled in by the caller, so a placeholder has to be spelled the same in all three languages
 * and in the call to `t`. Labels that exist elsewhere are reused, which keeps a status or a field
 * named alike on other screens.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

/**
 * Built into `decisionMissing`, so that its French and English follow the status's label if that
 * is reworded. The Arabic sentence names no status.
 */
const agreed = caseStatuses.labels.quote_accepted;

export const title = text(
  'Contacter le client · {name}',
  'Contact the customer · {name}',
  'الاتصال بالزبون · {name}',
);
export const saveContact = text('Enregistrer le contact', 'Save contact', 'حفظ الاتصال');
export const callNumber = text('Appeler {phone}', 'Call {phone}', 'اتصال بـ {phone}');

/**
 * The labels of the contact's fields, grouped so that a screen can reach them by the field's name.
 */
export const fields = {
  channel: text('Canal', 'Channel', 'القناة'),
  outcome: text('Résultat', 'Outcome', 'النتيجة'),
  callbackDay: text('Rappeler le', 'Call back on', 'معاودة الاتصال يوم'),
  callbackTime: text('Rappeler à', 'Call back at', 'معاودة الاتصال في'),
  note: words.note,
};
export const callbackMissing = text(
  "Choisissez la date et l'heure du rappel.",
  'Choose the date and time of the call back.',
  'اختر تاريخ ووقت معاودة الاتصال.',
);
/**
 * Lists the outcomes that count as having reached the customer. The list is written out by hand in
 * each language, so it has to be changed along with the outcomes.
 */
export const contactRequired = text(
  "Un contact joint (Joint, D'accord, Refus ou Visite) est requis avant d'enregistrer cette étape : choisissez le résultat de l'appel.",
  'A reached contact (Reached, Agreed, Refused or Visit) is required before saving this step: pick the call outcome.',
  'يلزم تسجيل اتصال ناجح (تم الوصول إليه أو موافق أو رفض أو زيارة) قبل حفظ هذه الخطوة: اختر نتيجة الاتصال.',
);
export const wrongNumberTellsNobody = text(
  "Avec un faux numéro, le client n'est pas prévenu : contactez-le autrement.",
  'A wrong number tells the customer nothing: reach them another way.',
  'الرقم الخاطئ لا يُعلم الزبون: اتصل به بطريقة أخرى.',
);

/**
 * Title of the section with the answers, unless the detail counts as unrepairable:
 * `DecisionFields` then takes the label of that decision instead.
 */
export const decision = text(
  'Décision du client (devis)',
  'Customer decision (quote)',
  'قرار الزبون (عرض السعر)',
);
export const accepts = text('Accepte', 'Accepts', 'يقبل');
export const refuses = text('Refuse', 'Refuses', 'يرفض');
export const newAgreedPrice = text(
  'Nouveau prix convenu (optionnel)',
  'New agreed price (optional)',
  'سعر متفق عليه جديد (اختياري)',
);
export const wasToldAnotherPrice = text(
  'Le dernier message au client annonçait {price}.',
  'The last message to the customer said {price}.',
  'ذكرت آخر رسالة إلى الزبون {price}.',
);
/** Shown for a device that was added after the others had been priced. */
export const noPriceYet = text(
  "Cet appareil n'a pas encore de prix.",
  'This device has no price yet.',
  'لا يوجد سعر لهذا الجهاز بعد.',
);
export const decisionMissing = text(
  `Indiquez la décision du client pour chaque appareil avant de passer à « ${agreed.fr} ».`,
  `Record the customer's decision for every device before moving to “${agreed.en}”.`,
  'حدّد قرار الزبون لكل جهاز أولًا.',
);
/**
 * Here the customer's answers equal the earlier ones, so `DecisionFields` shows no resulting
 * status either.
 */
export const sameAnswers = text(
  "Le client n'a changé aucune réponse.",
  'The customer has changed no answer.',
  'لم يغيّر الزبون أي رد.',
);
export const resultingStatus = text(
  'Statut résultant : {status}',
  'Resulting status: {status}',
  'الحالة الناتجة: {status}',
);
/**
 * The Arabic arrow points left because the script runs from right to left.
 */
export const leadsTo = text('→ {status}', '→ {status}', '← {status}');
/**
 * Explains what happens to money paid before a refusal. With 3000 paid and a diagnosis fee of
 * 1000, the customer would keep a credit of 2000. `{amount}` has to arrive already formatted as
 * money.
 */
export const depositLeft = text(
  "Déjà payé : {amount}. Ce qui dépasse les frais de diagnostic devient l'avoir du client quand il reprend son appareil.",
  "Already paid: {amount}. What exceeds the diagnosis fee becomes the customer's credit when they take their device back.",
  'المدفوع سابقًا: {amount}. ما يتجاوز رسوم التشخيص يصبح رصيدًا للزبون عند استرجاع جهازه.',
);

/**
 * Names the repair by its display reference. `useContactSaved` picks this over the general
 * sentence about a new status when the dialog was opened in the `ready` mode.
 */
export const markedReady = text(
  'Réparation {reference} marquée prête à récupérer',
  'Repair {reference} marked ready for pickup',
  'تم تحديد الإصلاح {reference} كجاهز للاستلام',
);
