/*
 * Holds the wording for editing a repair, with each text in French, English and Arabic, in this
 * order. Names in braces are filled in by the caller, so the three versions of a text have to use
 * the same ones. Texts that belong to one action, such as a title with its message and button, are
 * grouped in an object. Some shared words are exported again from here, so that a screen can reach
 * them through the same import.
 */
import { text } from '#core/l10n/text.ts';

export { amount as feeAmount, notes } from '#core/l10n/words.ts';
export { addDevice, estimatedPrice, priority, unassigned } from '../../texts.ts';

export const technicianTitle = text('Assigner un technicien', 'Assign technician', 'إسناد إلى تقني');
export const assign = text('Assigner', 'Assign', 'إسناد');
export const techniciansNotLoaded = text(
  'Impossible de charger les techniciens.',
  'Could not load the technicians.',
  'تعذّر تحميل التقنيين.',
);
export const technicianSaved = text('Technicien enregistré.', 'Technician saved.', 'تم حفظ التقني.');

/**
 * The device dialog passes the name through `isolate`, because a Latin name can stand inside the
 * Arabic sentence, where the writing direction differs.
 */
export const editTitle = text('Modifier {name}', 'Edit {name}', 'تعديل {name}');
export const caseSaved = text('Réparation mise à jour.', 'Repair updated.', 'تم تحديث الإصلاح.');

/**
 * Names the repair and not the device, which has no description yet while it is being added.
 */
export const addDeviceTitle = text(
  'Ajouter un appareil à {reference}',
  'Add a device to {reference}',
  'إضافة جهاز إلى {reference}',
);
export const deviceSaved = text('Appareil enregistré.', 'Device saved.', 'تم حفظ الجهاز.');

export const deviceActions = text("Actions de l'appareil", 'Device actions', 'إجراءات الجهاز');
/**
 * The function that saves a device has the same name in `edit-devices.ts`. Importing these texts
 * as a namespace keeps the two apart, and the same goes for `addDevice`.
 */
export const editDevice = text("Modifier l'appareil", 'Edit device', 'تعديل الجهاز');

export const estimateTitle = text("Modifier l'estimation", 'Edit the estimate', 'تعديل التقدير');
/**
 * Belongs to the way the estimate is saved, where an empty field is written as null. If that
 * changes, this sentence has to change with it.
 */
export const emptyClearsEstimate = text(
  "Laissez vide pour effacer l'estimation.",
  'Leave empty to clear the estimate.',
  'اتركه فارغًا لمسح التقدير.',
);

export const price = text('Prix', 'Price', 'السعر');
export const noEstimate = text('Aucune estimation', 'No estimate', 'لا يوجد تقدير');
export const extraFees = text('Frais supplémentaires', 'Extra fees', 'رسوم إضافية');
export const noFees = text('Aucun frais supplémentaire', 'No extra fee', 'لا توجد رسوم إضافية');
export const feesTitle = text('Modifier les frais', 'Edit fees', 'تعديل الرسوم');
export const feeType = text('Type de frais', 'Kind of fee', 'نوع الرسوم');
export const feeLabel = text('Libellé', 'Label', 'التسمية');
/**
 * Names a button that is given an icon beside this label, so the wording has to make sense without
 * the fields around it.
 */
export const removeFee = text('Retirer ces frais', 'Remove this fee', 'إزالة هذه الرسوم');
export const addFee = text('Ajouter des frais', 'Add a fee', 'إضافة رسوم');
export const feesTotal = text('Total des frais', 'Fees total', 'مجموع الرسوم');
/**
 * Shown in the fees dialog when nothing of the repair is repaired. It only informs: the rows stay
 * editable and can still be saved.
 */
export const feesNotDue = text(
  "Rien n'est réparé : ces frais ne sont pas facturés. Des frais de diagnostic se saisissent à la remise.",
  'Nothing is repaired, so these fees are not billed. Diagnosis fees are entered at the hand-over.',
  'لم يتم إصلاح أي شيء: لا تُحتسب هذه الرسوم في الفاتورة. تُدخل رسوم التشخيص عند التسليم.',
);

/**
 * Has neither `message` nor `done`, unlike `removeDevice`, so code that treats these groups alike
 * cannot count on both.
 */
export const notRepairable = {
  title: text("{device} n'est pas réparable", '{device} is not repairable', '{device} غير قابل للإصلاح'),
  confirm: text('Marquer irréparable', 'Mark not repairable', 'وسم كغير قابل للإصلاح'),
};
/**
 * The message names both steps that start over, diagnosis and quote, because the title alone tells
 * only the new state.
 */
export const backToPending = {
  title: text(
    'Remettre {device} en attente ?',
    'Put {device} back to pending?',
    'إعادة {device} إلى الانتظار؟',
  ),
  message: text(
    "L'appareil attend à nouveau un diagnostic et un devis.",
    'The device waits again for a diagnosis and a quote.',
    'ينتظر الجهاز من جديد تشخيصًا وعرض سعر.',
  ),
  confirm: text('Remettre en attente', 'Back to pending', 'إعادة إلى الانتظار'),
};
/**
 * The message tells the user what removal does to the planned parts and to the number. Whoever
 * changes the removal has to adapt this promise in all three languages.
 */
export const removeDevice = {
  title: text(
    'Retirer {device} de cette réparation ?',
    'Remove {device} from this repair?',
    'إزالة {device} من هذا الإصلاح؟',
  ),
  message: text(
    "L'appareil quitte la réparation et ses pièces prévues sont libérées. Son numéro n'est pas réutilisé.",
    'The device leaves the repair and its planned parts are released. Its number is not reused.',
    'يخرج الجهاز من الإصلاح وتُحرَّر القطع المخصصة له. لا يُعاد استعمال رقمه.',
  ),
  confirm: text("Retirer l'appareil", 'Remove device', 'إزالة الجهاز'),
  done: text('Appareil retiré.', 'Device removed.', 'تمت إزالة الجهاز.'),
};

/**
 * The advice to reprint stands in both `message` and `done`: before the confirmation as a
 * consequence, afterwards as the step still left to do, since a receipt printed earlier carries
 * the old link.
 */
export const newLink = {
  label: text('Nouveau lien de suivi', 'New tracking link', 'رابط تتبع جديد'),
  title: text('Créer un nouveau lien de suivi ?', 'Create a new tracking link?', 'إنشاء رابط تتبع جديد؟'),
  message: text(
    "L'ancien lien cesse de fonctionner : réimprimez le reçu pour que le client ait le nouveau.",
    'The old link stops working: reprint the receipt so the customer gets the new one.',
    'يتوقف الرابط القديم عن العمل: أعد طباعة الإيصال ليحصل الزبون على الرابط الجديد.',
  ),
  confirm: text('Créer le lien', 'Create the link', 'إنشاء الرابط'),
  done: text(
    'Nouveau lien de suivi créé. Réimprimez le reçu.',
    'New tracking link created. Reprint the receipt.',
    'تم إنشاء رابط تتبع جديد. أعد طباعة الإيصال.',
  ),
};

/**
 * Both `title` and `done` need `{reference}`, and `done` speaks of a repair that is already gone.
 * The caller has to have the reference at hand before deleting. There is no `confirm` here, unlike
 * in the groups above.
 */
export const deletion = {
  label: text('Supprimer la réparation', 'Delete repair', 'حذف الإصلاح'),
  title: text(
    'Supprimer la réparation {reference} ?',
    'Delete repair {reference}?',
    'حذف الإصلاح {reference}؟',
  ),
  message: text(
    "La réparation disparaît définitivement. Sa référence n'est pas réutilisée et son lien de suivi cesse de fonctionner.",
    'The repair disappears for good. Its reference is not reused and its tracking link stops working.',
    'يختفي الإصلاح نهائيًا. لا يُعاد استعمال مرجعه ويتوقف رابط التتبع الخاص به.',
  ),
  done: text(
    'Réparation {reference} supprimée.',
    'Repair {reference} deleted.',
    'تم حذف الإصلاح {reference}.',
  ),
};
