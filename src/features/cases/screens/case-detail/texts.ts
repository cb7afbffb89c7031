/*
 * Holds the texts that the parts of the repair screen share, in French, English and Arabic, and
 * passes on a few from elsewhere under the names used here. Words in braces are placeholders that
 * the caller fills when it translates the text, so their names must match the caller's and be the
 * same in the three languages. Words that other screens use too are taken from the common lists,
 * which keeps the wording alike.
 */
import { paymentTypes } from '#core/codes/payments.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export { customer } from '#core/l10n/words.ts';
export { callBackOn, unassigned as noTechnician } from '../../texts.ts';

export const loadFailed = text(
  'Impossible de charger la réparation.',
  'Could not load the repair.',
  'تعذر تحميل الإصلاح.',
);
export const notFound = text('Réparation introuvable.', 'Repair not found.', 'الإصلاح غير موجود.');
export const notFoundDetail = text(
  "Elle n'existe pas ou vous n'y avez pas accès.",
  'It does not exist or you do not have access to it.',
  'غير موجود أو ليس لديك صلاحية الوصول إليه.',
);

export const history = text('Historique', 'History', 'السجل');
/**
 * The date is put in as finished text, so its format is up to the caller.
 */
export const received = text('Reçu le {date}', 'Received {date}', 'استُلم في {date}');
export const formerNumber = text('Ancien n° : {number}', 'Former no.: {number}', 'الرقم السابق: {number}');
export const promised = text('Promis le {date}', 'Promised {date}', 'الموعد {date}');
export const technician = text('Technicien : {name}', 'Technician: {name}', 'التقني: {name}');

export const underWarranty = text('Sous garantie', 'Under warranty', 'تحت الضمان');

/**
 * Three of these labels are borrowed: a change to the shared words or to the label of the
 * write_off payment type shows up here as well.
 */
export const amounts = {
  billed: text('Facturé', 'Billed', 'المفوتر'),
  paid: words.paid,
  givenUp: paymentTypes.labels.write_off,
  balance: words.stillOwed,
};

export const newCaseForCustomer = text(
  'Nouveau dossier pour ce client',
  'New case for this customer',
  'ملف جديد لهذا الزبون',
);
export const viewCustomer = text('Voir la fiche', 'View customer', 'عرض الملف');

export const closed = text(
  'Fiche clôturée : lecture seule.',
  'Closed repair: read-only.',
  'ملف مغلق: للقراءة فقط.',
);
export const closedOn = text(
  'Clôturé le {date} · {status}',
  'Closed {date} · {status}',
  'أُغلق في {date} · {status}',
);

export const warrantyEnd = text('Fin de garantie', 'Warranty end', 'نهاية الضمان');
export const warrantyUntil = text("Garantie jusqu'au {date}", 'Warranty until {date}', 'الضمان حتى {date}');
export const warrantyExpired = text('Garantie expirée', 'Warranty expired', 'انتهى الضمان');

/**
 * Named after the step to take, not after a status; moveTo is the general form, which takes the
 * name of the target status.
 */
export const nextSteps = {
  diagnose: text('Diagnostiquer', 'Diagnose', 'تشخيص'),
  setPrice: text('Fixer le prix', 'Set the price', 'تحديد السعر'),
  callAboutQuote: text('Appeler pour le devis', 'Call about the quote', 'الاتصال لعرض السعر'),
  tellUnrepairable: text('Prévenir le client', 'Notify the customer', 'إبلاغ الزبون'),
  start: text('Démarrer la réparation', 'Start repair', 'بدء الإصلاح'),
  resume: text('Reprendre la réparation', 'Resume repair', 'استئناف الإصلاح'),
  handOver: text('Remettre au client', 'Hand over', 'التسليم للزبون'),
  giveBack: text('Rendre au client', 'Return to customer', 'إرجاع للزبون'),
  moveTo: text('Passer à : {status}', 'Move to: {status}', 'الانتقال إلى: {status}'),
};
/**
 * For a member who may set prices; others get the next text, which tells them that the step is not
 * theirs.
 */
export const priceMissing = text(
  'Diagnostic terminé : il ne manque que le prix.',
  'The diagnosis is done: only the price is missing.',
  'اكتمل التشخيص: لا ينقص إلا السعر.',
);
export const priceMissingForOthers = text(
  "Diagnostic terminé : il ne manque que le prix. C'est au tour de ceux qui fixent les prix.",
  'The diagnosis is done: only the price is missing. It is up to those who set prices.',
  'اكتمل التشخيص: لا ينقص إلا السعر. الخطوة التالية لمن يحدد الأسعار.',
);
/**
 * Takes precedence over the two texts above: a device without a diagnosis is reported before a
 * missing price.
 */
export const deviceNotDiagnosed = text(
  "Un appareil n'a encore ni diagnostic ni prix.",
  'One device has no diagnosis and no price yet.',
  'يوجد جهاز بلا تشخيص ولا سعر بعد.',
);
export const tabs = {
  quote: text('Devis', 'Quotes', 'عروض الأسعار'),
  payments: words.payments,
  contacts: text('Contacts', 'Contacts', 'الاتصالات'),
  notes: text('Notes', 'Notes', 'الملاحظات'),
  timeline: text('Chronologie', 'Timeline', 'السجل الزمني'),
};
/**
 * The percent sign belongs to the text, since French puts a space before it. The caller passes the
 * bare number.
 */
export const percentPaid = text('Payé à {percent} %', '{percent}% paid', 'مدفوع بنسبة {percent}%');

export const logContact = text('Enregistrer un contact', 'Log a contact', 'تسجيل اتصال');
export const noContacts = text(
  'Aucun contact enregistré.',
  'No contact logged yet.',
  'لم يُسجَّل أي اتصال بالزبون.',
);
/**
 * Marks a note that is not synced yet, as one fact among the others in its row.
 */
export const offline = text('Hors ligne', 'Offline', 'دون اتصال');

/**
 * The two labels serve both the block of a single device and the comparison of the whole repair.
 * The last text is shown while the repair is in progress, when the actual price can still change.
 */
export const prices = {
  agreed: text('Prix convenu', 'Agreed price', 'السعر المتفق عليه'),
  actual: text('Prix réel', 'Actual price', 'السعر الفعلي'),
  fixedOnceCompleted: text(
    'Ce prix ne change plus une fois la réparation terminée.',
    'This price no longer changes once the repair is completed.',
    'لا يتغيّر هذا السعر بعد اكتمال الإصلاح.',
  ),
};
/**
 * The percent text needs a number: 25 gives "Exceeds the quote by 25%". With an agreed price of 0
 * there is no percentage to give, and the free text takes its place.
 */
export const overrun = {
  percent: text(
    'Dépasse le devis de {percent} % — recontacter le client ?',
    'Exceeds the quote by {percent}% — contact the customer again?',
    'يتجاوز السعر المتفق عليه بنسبة {percent}% — هل تتصل بالزبون من جديد؟',
  ),
  free: text(
    'Prix convenu gratuit : des coûts ont été engagés — recontacter le client ?',
    'Free agreed price but costs were incurred — contact the customer again?',
    'السعر المتفق عليه مجاني وقد تم تحمّل تكاليف — هل تعيد الاتصال بالزبون؟',
  ),
  contactAgain: text('Recontacter', 'Contact again', 'إعادة الاتصال'),
};
