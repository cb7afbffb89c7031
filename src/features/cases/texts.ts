/*
 * Shared wording for the repair screens, each entry in French, English and Arabic. Terms that are
 * not particular to repairs come from the core words, so they read the same across the app.
 */
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

// Words that several screens share. Each screen keeps its own words in a `texts.ts` beside it.

export const activeRepairs = text('Réparations actives', 'Active repairs', 'الإصلاحات الجارية');
export const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
/**
 * Double quotes because of the apostrophe in the French text.
 */
export const changesMind = text(
  "Le client change d'avis",
  'The customer changes their mind',
  'غيّر الزبون رأيه',
);
export const changeStatus = text('Changer le statut', 'Change status', 'تغيير الحالة');
export const reopen = text('Rouvrir', 'Reopen', 'إعادة فتح');
export const openRepair = text('Ouvrir la réparation', 'Open repair', 'فتح الإصلاح');

export const reportedProblem = text('Panne signalée', 'Reported problem', 'العطل المُبلَّغ عنه');
export const addDevice = text('Ajouter un appareil', 'Add a device', 'إضافة جهاز');
export const estimatedPrice = text('Prix estimé', 'Estimated price', 'السعر التقديري');
export const priority = text('Priorité', 'Priority', 'الأولوية');
export const unassigned = text('Non assigné', 'Unassigned', 'غير معيّن');
/**
 * Both placeholders must stay in all three languages under these names. A translation may move
 * them, but a renamed one would no longer match what the caller passes.
 */
export const closedOn = text(
  'Clôturée le {date} · {status}',
  'Closed on {date} · {status}',
  'أُغلق في {date} · {status}',
);
export const repairsNotLoaded = text(
  'Impossible de charger les réparations.',
  'Could not load the repairs.',
  'تعذّر تحميل الإصلاحات.',
);

export const urgent = text('Urgent', 'Urgent', 'مستعجل');
export const createdOffline = text('Créé hors ligne', 'Created offline', 'أُنشئ دون اتصال');
export const sample = text('Exemple', 'Sample', 'مثال');

/**
 * Titles by column key. Customer, devices, status and balance reuse the core words, so a change to
 * those is made there and reaches other users of the word too. The rest are worded here, shortened
 * to suit a column, like `Réf.`.
 */
export const columnTitles = {
  reference: text('Réf.', 'Ref.', 'المرجع'),
  customer: words.customer,
  devices: words.devices,
  status: words.status,
  outcome: text('Issue', 'Outcome', 'النتيجة'),
  technician: text('Technicien', 'Technician', 'التقني'),
  promised: text('Promis le', 'Promised', 'التاريخ الموعود'),
  closed: text('Clôturé le', 'Closed on', 'تاريخ الإغلاق'),
  balance: words.stillOwed,
};
/**
 * `{date}` is filled in by the caller, who has to pass it under that name.
 */
export const callBackOn = text('À rappeler le {date}', 'To call back on {date}', 'معاودة الاتصال في {date}');
