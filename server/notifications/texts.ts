/*
 * Holds the titles and bodies of notifications in French, English and Arabic, in that order. A
 * sender passes a title, a body and one set of values to `notify`, as `tellOfOverdue` does with
 * `overdue` and `promisedFor`. The names in braces are therefore a contract with the sender: they
 * have to be the same in all three languages and the same as the keys of its `values`.
 */
import { text } from '#core/l10n/text.ts';

export const assigned = text(
  'Réparation {reference} assignée',
  'Repair {reference} assigned',
  'تم إسناد الإصلاح {reference}',
);
/**
 * The line break sets the note apart from the sentence about the device. All three languages need
 * it in the same place.
 */
export const assignedBy = text(
  '{name} vous a confié cette réparation. {device}\n{note}',
  '{name} gave you this repair. {device}\n{note}',
  'كلّفك {name} بهذا الإصلاح. {device}\n{note}',
);
export const mentioned = text('{name} vous a mentionné', '{name} mentioned you', 'أشار إليك {name}');
/**
 * French puts a space before the colon, English and Arabic do not. The same holds for the other
 * texts with a colon.
 */
export const mentionedIn = text('{reference} : {note}', '{reference}: {note}', '{reference}: {note}');
export const overdue = text(
  'Réparation {reference} en retard',
  'Repair {reference} overdue',
  'الإصلاح {reference} متأخر',
);
/**
 * Reads on from the title `overdue`: the French "Elle" agrees with "Réparation" there. Under a
 * title with a masculine noun it would be wrong.
 */
export const promisedFor = text(
  'Elle était promise pour le {date}.',
  'It was promised for {date}.',
  'كان موعده {date}.',
);
export const paid = text('Paiement reçu : {amount}', 'Payment received: {amount}', 'دفعة مستلمة: {amount}');
/**
 * Nothing here needs translation, but `text` still gets one string for each language.
 */
export const paidFor = text('{reference} · {name}', '{reference} · {name}', '{reference} · {name}');
export const lowStock = text('Stock bas : {part}', 'Low stock: {part}', 'مخزون منخفض: {part}');
/**
 * Worded so that the number needs no plural form: the sentence fits 1 as well as 5. The titles
 * that end in a count avoid the plural in the same way, by putting the number after a colon.
 */
export const stockLeft = text('Il en reste {count}.', '{count} left.', 'الكمية المتبقية: {count}.');
export const partsToOrder = text(
  'Pièces à commander : {count}',
  'Parts to order: {count}',
  'القطع المطلوب طلبها: {count}',
);
export const conflict = text(
  "Une modification n'a pas été prise",
  'A change was not taken',
  'لم يُقبل أحد التعديلات',
);
/**
 * "Elle" stands for "Une modification" in the title `conflict`, so the two belong together.
 */
export const conflictWhere = text(
  "Elle attend votre choix sur l'appareil où elle a été faite.",
  'It waits for your choice on the device where it was made.',
  'ينتظر اختيارك على الجهاز الذي أُجري فيه.',
);
export const soldTwice = text('Vente {number} à régler', 'Sale {number} to settle', 'البيع {number} للتسوية');
export const soldTwiceWhat = text(
  "{device} était déjà vendu ailleurs. Annulez la vente et rendez l'argent au client.",
  '{device} had already been sold elsewhere. Void the sale and give the customer their money back.',
  '{device} كان قد بيع في مكان آخر. ألغِ البيع وأرجع المال إلى الزبون.',
);
export const repairGone = text(
  'Réparation {reference} supprimée',
  'Repair {reference} was deleted',
  'تم حذف الإصلاح {reference}',
);
/**
 * The Arabic prefix before `{name}` ends in a joining stroke, so that it stays attached to
 * whatever name is filled in. "Rendez-les" is plural because it refers to the amount.
 */
export const repairGoneWhat = text(
  '{amount} ont été encaissés pour elle : {name} les a en avoir. Rendez-les ou gardez-les pour une autre réparation.',
  '{amount} had been collected for it: {name} has it as credit. Give it back, or keep it for another repair.',
  'تم تحصيل {amount} لأجله: أصبحت رصيدًا دائنًا لـ{name}. أرجعها أو احتفظ بها لإصلاح آخر.',
);
export const forgotten = text(
  '{number} : client anonymisé entre-temps',
  '{number}: customer anonymised meanwhile',
  '{number}: أُخفيت هوية الزبون في هذه الأثناء',
);
/**
 * This body and the next two say "l'avait anonymisé" without naming the customer. They need a
 * title that does, such as `forgotten`. They differ in what the reader has to do: for a repair, a
 * sale or a quote.
 */
export const deviceOfNobody = text(
  "Un collègue l'avait anonymisé. Écrivez dans les notes de la réparation à qui est l'appareil.",
  'A colleague had anonymised them. Write into the notes of the repair whose device it is.',
  'كان زميل قد أخفى هويته. اكتب في ملاحظات الإصلاح لمن الجهاز.',
);
export const owedByNobody = text(
  "Un collègue l'avait anonymisé : plus personne ne doit cette vente. Annulez-la et refaites-la au nom du client.",
  "A colleague had anonymised them: nobody owes for this sale any more. Void it and make it again in the customer's name.",
  'كان زميل قد أخفى هويته: لم يعد أحد مدينًا بهذا البيع. ألغِه وأعد تسجيله باسم الزبون.',
);
export const quoteOfNobody = text(
  "Un collègue l'avait anonymisé. Choisissez le client de ce devis à nouveau.",
  'A colleague had anonymised them. Choose the customer of this quote again.',
  'كان زميل قد أخفى هويته. اختر زبون عرض السعر هذا من جديد.',
);
export const returnedTwice = text(
  'Argent rendu deux fois : {number}',
  'Money given back twice: {number}',
  'أُرجع المال مرتين: {number}',
);
/**
 * `{amount}` is treated as a plural in French ("les", "ils manquent"), so it has to be filled with
 * a sum of money and not with a noun.
 */
export const returnedTwiceWhat = text(
  'Un collègue avait déjà repris {amount} de cette vente. Si vous les avez rendus aussi, ils manquent dans la caisse.',
  'A colleague had already taken {amount} of this sale back. If you gave them back as well, they are missing from the till.',
  'كان زميل قد استرجع {amount} من هذا البيع. إن أرجعتها أنت أيضًا فهي تنقص من الصندوق.',
);
export const importFinished = text('Import terminé', 'Import finished', 'اكتمل الاستيراد');
export const importStopped = text('Import interrompu', 'Import stopped', 'توقف الاستيراد');
export const importResult = text(
  '{file} · importées : {done} · en erreur : {errors}',
  '{file} · imported: {done} · with errors: {errors}',
  '{file} · تم استيرادها: {done} · بها أخطاء: {errors}',
);
export const exportReady = text('Votre export est prêt', 'Your export is ready', 'ملف التصدير جاهز');
export const backupReady = text(
  'Votre sauvegarde est prête',
  'Your backup is ready',
  'نسختك الاحتياطية جاهزة',
);
export const backupFailed = text(
  "Votre sauvegarde n'a pas pu être préparée",
  'Your backup could not be made',
  'تعذر تحضير نسختك الاحتياطية',
);
/**
 * Quotes the name of a page in each language. When the page is renamed, the three strings have to
 * follow.
 */
export const startBackupAgain = text(
  'Relancez-la depuis la page « Import / Export ».',
  'Start it again from the "Import / Export" page.',
  'أعد إنشاءها من صفحة «الاستيراد / التصدير».',
);
/**
 * The 30 days are written into each string and are not a value, so another period means changing
 * all three. "Elle" agrees with "sauvegarde" in `backupReady`.
 */
export const keptUntilNext = text(
  "Elle reste téléchargeable jusqu'à la suivante, 30 jours au plus.",
  'It can be downloaded until the next one is there, for 30 days at most.',
  'يمكن تنزيلها إلى أن تتوفر التالية، 30 يومًا على الأكثر.',
);
/**
 * "Téléchargez-le" agrees with "export" in `exportReady`. The 24 hours are fixed text here as
 * well.
 */
export const fetchWithinDay = text(
  'Téléchargez-le dans les 24 heures.',
  'Download it within 24 hours.',
  'حمّله خلال 24 ساعة.',
);
/**
 * `tellOfReminders` fills in the number of different customers, so two repairs of one customer
 * count as 1.
 */
export const remindersDue = text(
  'Rappels à envoyer : {count}',
  'Reminders to send: {count}',
  'تذكيرات في انتظار الإرسال: {count}',
);
/**
 * Names the same list as `quotaReachedHint`. Both have to quote its title in the same words.
 */
export const remindersWhere = text(
  'Ils sont dans « À envoyer », avec les réparations.',
  'They are in "To send", with the repairs.',
  'تجدها في «في انتظار الإرسال» مع الإصلاحات.',
);
export const quotaReached = text(
  'Quota de SMS du mois atteint',
  "This month's SMS quota is used up",
  'تم بلوغ حصة SMS لهذا الشهر',
);
export const quotaReachedHint = text(
  'Les prochains messages attendent dans « À envoyer ».',
  'The next messages wait in "To send".',
  'الرسائل التالية تنتظر في «في انتظار الإرسال».',
);
export const newDevice = text('Nouvelle connexion', 'New sign-in', 'تسجيل دخول جديد');
export const newDeviceIs = text(
  'Votre compte a été ouvert sur {device}.',
  'Your account was opened on {device}.',
  'فُتح حسابك على {device}.',
);
export const supportReplied = text('Le support a répondu', 'Support has answered', 'رد فريق الدعم');
export const supportRepliedTo = text(
  '#{number} · {subject}',
  '#{number} · {subject}',
  '#{number} · {subject}',
);
