/*
 * Holds the wording that screens share, as arguments in the order French, English, Arabic. An
 * entry is not yet a string: a component passes it to the `t` from `useText`, which picks the
 * language, so a constant made once at load still follows a change of language. Entries with
 * braces, such as `shownOf` and `labelled`, need values under the same names, and `fieldsToFix`
 * needs a count.
 */
import { plural } from './plural.ts';
import { type Language, type Text, text } from './text.ts';

// Words that many screens and components share. A feature's own words are in its `texts.ts`.

export const save = text('Enregistrer', 'Save', 'حفظ');
export const cancel = text('Annuler', 'Cancel', 'إلغاء');
/**
 * `close`, `confirm`, `open` and `print` are also global functions in a browser. If the import is
 * forgotten the name still resolves, to that function, and the mistake shows up as a wrong type
 * instead of an unknown name.
 */
export const close = text('Fermer', 'Close', 'إغلاق');
export const confirm = text('Confirmer', 'Confirm', 'تأكيد');
export const retry = text('Réessayer', 'Try again', 'إعادة المحاولة');
export const back = text('Retour', 'Back', 'رجوع');
export const next = text('Suivant', 'Next', 'التالي');
/**
 * `continue` is a reserved word and cannot name a constant.
 */
export const goOn = text('Continuer', 'Continue', 'متابعة');
export const apply = text('Appliquer', 'Apply', 'تطبيق');

export const add = text('Ajouter', 'Add', 'إضافة');
export const edit = text('Modifier', 'Edit', 'تعديل');
export const remove = text('Retirer', 'Remove', 'إزالة');
/**
 * `delete` is a reserved word, hence the longer name.
 */
export const deleteLabel = text('Supprimer', 'Delete', 'حذف');
export const clear = text('Effacer', 'Clear', 'مسح');
/** Stands beside `scan`, which is the same word in Arabic as `clear`. */
export const clearField = text('Effacer', 'Clear', 'إفراغ');
export const replace = text('Remplacer', 'Replace', 'استبدال');
export const reset = text('Réinitialiser', 'Reset', 'إعادة التعيين');

export const open = text('Ouvrir', 'Open', 'فتح');
export const search = text('Rechercher', 'Search', 'بحث');
export const scan = text('Scanner', 'Scan', 'مسح');
export const print = text('Imprimer', 'Print', 'طباعة');
export const send = text('Envoyer', 'Send', 'إرسال');
export const call = text('Appeler', 'Call', 'اتصال');
export const collectPayment = text('Encaisser', 'Collect payment', 'تحصيل دفعة');
export const copy = text('Copier', 'Copy', 'نسخ');
/**
 * Arabic has the same word here as for `copy`; only French and English tell the two apart.
 */
export const duplicate = text('Dupliquer', 'Duplicate', 'نسخ');
export const select = text('Sélectionner', 'Select', 'تحديد');
export const hide = text('Masquer', 'Hide', 'إخفاء');

export const more = text('Plus', 'More', 'المزيد');
export const showMore = text('Afficher plus', 'Show more', 'عرض المزيد');
/** How much of a list is shown: « 50 sur 312 ». */
export const shownOf = text('{shown} sur {total}', '{shown} of {total}', '{shown} من {total}');
/**
 * The French is masculine. With a feminine noun use `allFeminine`.
 */
export const all = text('Tous', 'All', 'الكل');
export const none = text('Aucun', 'None', 'لا شيء');
/** For feminine nouns in French, such as a date or a category. */
export const allFeminine = text('Toutes', 'All', 'الكل');
/**
 * Differs from `none` only in French.
 */
export const noneFeminine = text('Aucune', 'None', 'لا شيء');
export const yes = text('Oui', 'Yes', 'نعم');
export const no = text('Non', 'No', 'لا');
export const today = text("Aujourd'hui", 'Today', 'اليوم');

/** Marks a required field or column within a text: « Marque (obligatoire) ». */
export const requiredLabel = text('obligatoire', 'required', 'مطلوب');

/** A name and its value. */
export const labelled = text('{label} : {value}', '{label}: {value}', '{label}: {value}');

/**
 * The Arabic verb follows the number too: dual for two, feminine for 3 to 10, masculine singular
 * from 11 on.
 */
export const fieldsToFix = plural(
  { one: '{count} champ à corriger', other: '{count} champs à corriger' },
  { one: '{count} field to fix', other: '{count} fields to fix' },
  {
    zero: 'لا توجد حقول للتصحيح',
    one: 'حقل واحد يحتاج إلى تصحيح',
    two: 'حقلان يحتاجان إلى تصحيح',
    few: '{count} حقول تحتاج إلى تصحيح',
    many: '{count} حقلًا يحتاج إلى تصحيح',
    other: '{count} حقل يحتاج إلى تصحيح',
  },
);

export const loading = text('Chargement…', 'Loading…', 'جارٍ التحميل…');
export const couldNotLoadData = text(
  'Impossible de charger les données.',
  'Could not load the data.',
  'تعذّر تحميل البيانات.',
);
export const nothingToShow = text('Rien à afficher', 'Nothing to show', 'لا شيء لعرضه');
export const clearFilters = text('Effacer les filtres', 'Clear filters', 'مسح عوامل التصفية');
export const connectionRequired = text('Connexion requise', 'Connection required', 'الاتصال مطلوب');
export const notSynced = text('Non synchronisé', 'Not synced', 'غير متزامن');
export const scannerReady = text('Scanner prêt', 'Scanner ready', 'الماسح جاهز');
/**
 * This makes a promise to the user, so it may only stand where the data really stays on the
 * device.
 */
export const sampleNotice = text(
  "Données d'exemple : elles restent sur cet appareil et ne sont jamais envoyées au serveur.",
  'Sample data: it stays on this device and is never sent to the server.',
  'بيانات تجريبية: تبقى على هذا الجهاز ولا تُرسل أبدًا إلى الخادم.',
);
export const actionIsFinal = text(
  'Cette action est définitive.',
  'This action cannot be undone.',
  'هذا الإجراء نهائي.',
);
export const unsavedChanges = text(
  'Vous avez des modifications non enregistrées.',
  'You have unsaved changes.',
  'لديك تعديلات غير محفوظة.',
);

export const languageLabel = text('Langue', 'Language', 'اللغة');
/**
 * Repeats one name for all three languages, so the picker shows "Français" even while the app is
 * in Arabic. `languageNames` is keyed by `Language`, so a language added to that type does not
 * compile until it has a name here.
 */
const inItself = (name: string) => text(name, name, name);
/** Each language in its own words, so that everybody recognises theirs. */
export const languageNames: Readonly<Record<Language, Text>> = {
  fr: inItself('Français'),
  ar: inItself('العربية'),
  en: inItself('English'),
};
