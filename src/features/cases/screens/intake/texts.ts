/*
 * Holds the wording of the intake screens, with words shared with other screens passed on from
 * here, so that a component can take them all from one import. Calls to text() list French,
 * English and Arabic, in that order. The screens hand an entry to t(), together with values for
 * its placeholders. A name in braces therefore has to be spelled the same in all three languages
 * and in the calling code.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export { name, notes } from '#core/l10n/words.ts';
export { addDevice, estimatedPrice, priority, unassigned } from '../../texts.ts';

/**
 * Only the details heading is worded here; the other two follow the shared words when those
 * change.
 */
export const sections = {
  customer: words.customer,
  details: text('Détails', 'Details', 'التفاصيل'),
  devices: words.devices,
};
/** The title of the last step on a phone. */
export const summary = text('Récapitulatif', 'Summary', 'الملخص');

export const saveRepair = text('Enregistrer la réparation', 'Save repair', 'حفظ الإصلاح');
export const saving = text('Enregistrement…', 'Saving…', 'جارٍ الحفظ…');
/**
 * The form's general message for a failed save. Errors that belong to a field, such as a phone
 * number already in use, are shown there with their own message.
 */
export const saveFailed = text(
  "Impossible d'enregistrer la réparation. Réessayez.",
  'The repair could not be saved. Try again.',
  'تعذّر حفظ الإصلاح. أعد المحاولة.',
);
/**
 * Used when a device has a kind of unlock secret chosen but no value for it.
 */
export const restoredWithoutCode = text(
  'Brouillon restauré. Le code de déverrouillage est à saisir de nouveau.',
  'Draft restored. The unlock code has to be typed again.',
  'تمت استعادة المسودة. يجب إدخال رمز فتح القفل من جديد.',
);
/**
 * Shown after the repair itself was saved, when some of its photos could not be kept. It doesn't
 * mean that the repair has to be entered again.
 */
export const photosFailed = text("Échec de l'envoi", 'Upload failed', 'فشل الرفع');

export const phone = text('Numéro de téléphone', 'Phone number', 'رقم الهاتف');
export const invalidPhone = text(
  'Saisissez un numéro de téléphone valide',
  'Enter a valid phone number',
  'أدخل رقم هاتف صالحًا',
);
export const matchingCustomers = text('Clients correspondants', 'Matching customers', 'الزبائن المطابقون');
export const lastVisit = text('dernière visite {date}', 'last visit {date}', 'آخر زيارة {date}');
/**
 * The minimum length is written out in each sentence and not passed in, in Arabic even as a word.
 * Another limit means editing all three.
 */
export const nameMissing = text(
  'Le nom du client est obligatoire (2 caractères minimum)',
  'The customer name is required (2 characters minimum)',
  'اسم الزبون مطلوب (حرفان على الأقل)',
);
export const secondPhone = text('Deuxième téléphone', 'Second phone', 'هاتف ثانٍ');
export const optional = text('optionnel', 'optional', 'اختياري');
export const samePhones = text(
  'Le second numéro doit être différent du numéro principal.',
  'The second number must differ from the main number.',
  'يجب أن يختلف الرقم الثاني عن الرقم الرئيسي.',
);

/**
 * The caller formats the number for display before it goes in, so the text gets no raw stored
 * number.
 */
export const addNumber = text(
  'Ajouter {phone} à sa fiche',
  "Add {phone} to the customer's numbers",
  'إضافة {phone} إلى أرقام الزبون',
);
/**
 * Stands in the place of the name on the customer card when loading has ended without a customer.
 */
export const customerMissing = text('Client introuvable.', 'Customer not found.', 'الزبون غير موجود.');
export const changeCustomer = text('Changer de client', 'Change customer', 'تغيير الزبون');
/**
 * The reason comes from the customer's profile, as somebody typed it, and isn't translated.
 */
export const blacklisted = text(
  'Client sur liste noire : {reason}',
  'Blacklisted customer: {reason}',
  'زبون في القائمة السوداء: {reason}',
);
/**
 * Label of the checkbox that sets blacklistAcknowledged in the form. It is worded as a statement
 * by the member of staff, since ticking it is their confirmation.
 */
export const takeInAnyway = text(
  'Je confirme la prise en charge de cette réparation malgré la liste noire',
  'I confirm taking this repair in despite the blacklist',
  'أؤكد استقبال هذا الإصلاح رغم القائمة السوداء',
);
export const confirmBlacklisted = text(
  'Confirmez la prise en charge du client sur liste noire',
  'Confirm taking in the blacklisted customer',
  'أكّد استقبال الزبون المدرج في القائمة السوداء',
);

export const deposit = text('Acompte', 'Deposit', 'العربون');
export const depositMethod = text(
  "Mode de paiement de l'acompte",
  'Deposit payment method',
  'طريقة دفع العربون',
);
/**
 * The card label has to come after the spread: the later key wins, so this screen shows its own
 * short word for card_tpe and the shared labels for the rest.
 */
export const depositMethods = { ...paymentMethods.labels, card_tpe: text('Carte', 'Card', 'بطاقة') };
/**
 * Appears at the payment method when a save is refused because the cash register is closed. It
 * says first that no repair exists yet, so that nobody looks for one, and then names both ways
 * out.
 */
export const depositUnavailable = text(
  "La réparation n'a pas encore été créée : ouvrez la caisse pour un acompte en espèces, ou choisissez un autre mode de paiement.",
  'The repair was not created yet: open the cash register to take a deposit in cash, or choose another payment method.',
  'لم يتم إنشاء الإصلاح بعد: افتح الصندوق لاستلام عربون نقدي، أو اختر طريقة دفع أخرى.',
);

export const consent = text(
  'Le client accepte les conditions',
  'The customer accepts the conditions',
  'الزبون يقبل الشروط',
);
export const consentMissing = text(
  'Le client doit accepter les conditions de dépôt',
  'The customer must accept the drop-off terms',
  'يجب أن يوافق الزبون على شروط الإيداع',
);

export const repairCreated = text(
  'Réparation {reference} créée',
  'Repair {reference} created',
  'تم إنشاء الإصلاح {reference}',
);

export const sendReceipt = text('Envoyer le reçu', 'Send receipt', 'إرسال الوصل');

export const draftWillBeReplaced = text(
  'Un brouillon de réparation sera remplacé',
  'A repair draft will be replaced',
  'سيتم استبدال مسودة الإصلاح',
);
/**
 * This and the next message differ only in what takes the draft's place, a copy or a new repair.
 * Both promise that the draft stays until the first edit, so they have to change together with the
 * moment at which a form begins to be kept as a draft.
 */
export const copyWillReplaceDraft = text(
  "La réparation en cours de saisie sur cet appareil n'est pas enregistrée. La copie la remplacera dès sa première modification.",
  'The repair being typed on this device is not saved. The copy will replace it as soon as it is edited.',
  'الإصلاح الذي يُدخل حاليًا على هذا الجهاز غير محفوظ. ستحلّ النسخة محلّه عند أول تعديل.',
);

export const newWillReplaceDraft = text(
  "La réparation en cours de saisie sur cet appareil n'est pas enregistrée. La nouvelle la remplacera dès sa première modification.",
  'The repair being typed on this device is not saved. The new one will replace it as soon as it is edited.',
  'الإصلاح الذي يُدخل حاليًا على هذا الجهاز غير محفوظ. سيحلّ الإصلاح الجديد محلّه عند أول تعديل.',
);
