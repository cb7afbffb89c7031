/*
 * Holds the wording of the customer page and its tabs, in French, English and Arabic, in that
 * order. Components import the whole module as `texts` or pick single entries, and turn an entry
 * into a string with the function from useText. Shared words are exported again from the core
 * modules, so `texts.repairs` and `texts.edit` work like the entries written here. Names in braces
 * are filled in by the caller and must be spelled the same in all three languages.
 */
import { text } from '#core/l10n/text.ts';

export { edit } from '#core/l10n/messages.ts';
export { balance, devices, payments, repairs, totalPaid } from '#core/l10n/words.ts';

/**
 * The page title while there is no profile; after that the customer's name takes its place.
 */
export const customer = text('Fiche client', 'Customer', 'بطاقة الزبون');
/**
 * Used by the page and by TabList, so it speaks of customer data in general and not of one list.
 */
export const loadFailed = text(
  'Impossible de charger les données du client.',
  'Could not load the customer data.',
  'تعذّر تحميل بيانات الزبون.',
);
export const contacts = text('Contacts', 'Contacts', 'الاتصالات');
export const documents = text('Documents', 'Documents', 'الوثائق');
export const notes = text('Notes', 'Notes', 'الملاحظات');
/**
 * This label and the next are two faces of one action, chosen by the customer's current flag. The
 * late payer pair works the same way.
 */
export const markVip = text('Marquer VIP', 'Mark as VIP', 'تمييز كـ VIP');
export const removeVip = text('Retirer le statut VIP', 'Remove VIP', 'إزالة صفة VIP');
export const markLate = text('Marquer « Paie en retard »', 'Mark as late payer', 'تمييز بـ «يتأخر في الدفع»');
export const removeLate = text(
  'Retirer « Paie en retard »',
  'Remove late payer flag',
  'إزالة «يتأخر في الدفع»',
);
/**
 * Shared by the VIP and late payer actions, so it names neither flag.
 */
export const flagsFailed = text(
  'Impossible de modifier les indicateurs. Réessayez.',
  'Could not change the flags. Try again.',
  'تعذّر تعديل المؤشرات. أعد المحاولة.',
);
export const noNotes = text('Aucune note', 'No notes', 'لا توجد ملاحظات');
export const noRepairs = text('Aucune réparation', 'No repairs', 'لا توجد إصلاحات');
export const noRepairsHint = text(
  'Les réparations de ce client apparaîtront ici.',
  "This customer's repairs will appear here.",
  'ستظهر إصلاحات هذا الزبون هنا.',
);
export const noDevices = text('Aucun appareil', 'No devices', 'لا توجد أجهزة');
export const noDevicesHint = text(
  'Les appareils apportés apparaîtront ici.',
  'Devices brought in will appear here.',
  'ستظهر الأجهزة المُحضرة هنا.',
);
export const noModel = text('Appareil sans modèle', 'Device without model', 'جهاز بدون طراز');
export const noSerial = text('Sans IMEI / N° de série', 'No IMEI / serial number', 'بدون IMEI / رقم تسلسلي');
/**
 * DevicesTab passes `date` already formatted.
 */
export const lastRepair = text(
  'Dernière réparation le {date}',
  'Last repair on {date}',
  'آخر إصلاح في {date}',
);
export const noContacts = text("Aucun contact pour l'instant", 'No contact yet', 'لا يوجد تواصل حتى الآن');
export const noContactsHint = text(
  'Les appels, visites et messages à ce client apparaîtront ici.',
  'Calls, visits and messages to this customer will show here.',
  'ستظهر هنا المكالمات والزيارات والرسائل الموجّهة لهذا الزبون.',
);
export const repairDocuments = text('Documents des réparations', 'Repair documents', 'وثائق الإصلاحات');
export const repairDocumentsHint = text(
  'Bon de réception, devis, facture, bon de livraison et garantie de chaque réparation.',
  'Intake receipt, quote, invoice, delivery note and warranty of each repair.',
  'وصل الاستلام وعرض السعر والفاتورة ووصل التسليم والضمان لكل إصلاح.',
);
/**
 * Also appears when the customer has repairs but all of them are samples.
 */
export const noDocuments = text(
  'Les documents des réparations de ce client apparaîtront ici.',
  "This customer's repair documents will show here.",
  'ستظهر هنا وثائق إصلاحات هذا الزبون.',
);
export const summary = text('Résumé du client', 'Customer summary', 'ملخص الزبون');
export const totalBilled = text('Total facturé', 'Total billed', 'إجمالي المفوتر');
export const averageTicket = text('Panier moyen', 'Average ticket', 'متوسط الفاتورة');
/**
 * SummaryCard fills this fact with the first date, a slash and the last date. Keep the words in
 * that order.
 */
export const visits = text('Première / dernière visite', 'First / last visit', 'أول / آخر زيارة');
export const reopenings = text('Réouvertures', 'Reopenings', 'مرات إعادة الفتح');
/**
 * The outer name is the entry, the one in braces is the value passed by the page header.
 */
export const nif = text('NIF {nif}', 'NIF {nif}', 'الرقم الجبائي {nif}');
