/*
 * Gathers the wording of the import screens, each text in French, English and Arabic, in this
 * order. Screens pass a text to the function from `useText`, along with values for placeholders
 * such as `{date}`, so a placeholder needs the same name in all three languages. Texts that depend
 * on an import type, a step or a total are records keyed by those codes, which lets the compiler
 * find a missing entry wherever the record is not partial.
 */
import type { ImportTotal, ImportType } from '#core/codes/imports.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { ImportStep } from './data/import-work.ts';

export { back } from '#core/l10n/messages.ts';
export { status } from '#core/l10n/words.ts';

export const importData = text('Importer des données', 'Import data', 'استيراد البيانات');
export const notAllowed = text(
  "Vous n'avez pas l'autorisation d'importer des données.",
  'You are not allowed to import data.',
  'ليست لديك صلاحية استيراد البيانات.',
);
export const importsNeedServer = text(
  "L'import se fait sur le serveur : connectez-vous à Internet pour importer un fichier.",
  'Imports run on the server: connect to the Internet to import a file.',
  'يتم الاستيراد على الخادم: اتصل بالإنترنت لاستيراد ملف.',
);
/**
 * The 7 days are fixed words here, whereas `undoWindow` is given a date worked out by
 * `undoableUntil`. If the period changes, this sentence has to be changed by hand in each
 * language.
 */
export const aboutImports = text(
  "Importez vos clients, pièces, fournisseurs ou réparations en cours depuis un fichier Excel ou CSV. Les lignes sont vérifiées avant l'import et le dernier import peut être annulé pendant 7 jours.",
  'Import your customers, parts, suppliers or repairs in progress from an Excel or CSV file. Rows are checked before the import, and the last import can be undone for 7 days.',
  'استورد زبائنك أو قطع الغيار أو الموردين أو الإصلاحات الجارية من ملف Excel أو CSV. يتم التحقق من الأسطر قبل الاستيراد ويمكن إلغاء آخر استيراد خلال 7 أيام.',
);

/**
 * The keys are the steps as the code knows them, the texts what the user reads: `preview` is
 * called "Check" and `summary` is called "Result". A step added to `ImportStep` does not compile
 * until it has a name here.
 */
export const stepNames: Readonly<Record<ImportStep, Text>> = {
  type: text('Type', 'Type', 'النوع'),
  upload: text('Fichier', 'File', 'الملف'),
  mapping: text('Colonnes', 'Columns', 'الأعمدة'),
  preview: text('Vérification', 'Check', 'التحقق'),
  summary: text('Résultat', 'Result', 'النتيجة'),
};

// Choosing what to import, and the file.
export const typeHints: Readonly<Record<ImportType, Text>> = {
  customers: text(
    'Nom, téléphone, e-mail, adresse, wilaya…',
    'Name, phone, email, address, wilaya…',
    'الاسم، الهاتف، البريد الإلكتروني، العنوان، الولاية…',
  ),
  parts: text(
    'Désignation, référence, prix, quantité…',
    'Name, SKU, prices, quantity…',
    'التسمية، المرجع، الأسعار، الكمية…',
  ),
  open_cases: text(
    'Client, appareil, panne, statut, acompte…',
    'Customer, device, problem, status, deposit…',
    'الزبون، الجهاز، العطل، الحالة، العربون…',
  ),
  suppliers: text(
    'Nom, téléphone, e-mail, adresse…',
    'Name, phone, email, address…',
    'الاسم، الهاتف، البريد الإلكتروني، العنوان…',
  ),
  labor_prices: text(
    'Catégorie, réparation, prix, marque, modèle…',
    'Category, repair, price, brand, model…',
    'الفئة، الإصلاح، السعر، العلامة، الموديل…',
  ),
};
export const lastImport = text('Dernier import', 'Last import', 'آخر استيراد');
export const downloadTemplate = text('Télécharger le modèle', 'Download the template', 'تنزيل النموذج');
export const asCsv = text('Modèle CSV', 'CSV template', 'نموذج CSV');
export const chooseFile = text('Choisir un fichier', 'Choose a file', 'اختيار ملف');
/**
 * Both limits are written out in each language, so a change of 10 MB or 20,000 rows has to be made
 * three times. The Arabic number uses a no-break space, which keeps "20" and "000" on one line.
 */
export const fileHint = text(
  'Fichier XLSX ou CSV (10 Mo, 20 000 lignes au maximum)',
  'XLSX or CSV file (up to 10 MB and 20,000 rows)',
  'ملف XLSX أو CSV (10 ميغابايت و20\u00a0000 سطر كحد أقصى)',
);
export const encoding = text('Encodage du fichier CSV', 'CSV file encoding', 'ترميز ملف CSV');
/**
 * The wording says "below", so the hint has to stand above the text it speaks of. The Arabic
 * version shows é and à as examples, because it has to describe accented French letters to readers
 * of another script.
 */
export const encodingHint = text(
  "Changez-le si les accents ou l'arabe s'affichent mal ci-dessous.",
  'Change it if accents or Arabic look wrong below.',
  'غيّره إذا ظهرت الحروف الفرنسية ذات العلامات (é، à…) أو الحروف العربية بشكل غير صحيح أدناه.',
);

// Matching columns to fields.
export const columns = text('Colonnes', 'Columns', 'الأعمدة');
export const field = text('Champ Tolvanix', 'Tolvanix field', 'حقل Tolvanix');
export const ignoreColumn = text('Ignorer cette colonne', 'Ignore this column', 'تجاهل هذا العمود');
/**
 * Starts with a space in each language so that it can follow a label directly. Without that space
 * the two would run together.
 */
export const requiredMark = text(' (obligatoire)', ' (required)', ' (إلزامي)');
/**
 * Each question names in brackets what makes two records the same, for example the phone for
 * customers, but the SKU or the barcode for parts. Users decide by these words, so they have to
 * change whenever the matching does.
 */
export const duplicatesQuestions: Readonly<Record<ImportType, Text>> = {
  customers: text(
    'Si le client existe déjà (même téléphone)',
    'If the customer already exists (same phone)',
    'إذا كان الزبون موجودًا (نفس الهاتف)',
  ),
  parts: text(
    'Si la pièce existe déjà (même référence ou code-barres)',
    'If the part already exists (same SKU or barcode)',
    'إذا كانت القطعة موجودة (نفس المرجع أو الرمز الشريطي)',
  ),
  open_cases: text(
    "Si l'ancienne référence a déjà été importée",
    'If the old reference was already imported',
    'إذا تم استيراد المرجع القديم من قبل',
  ),
  suppliers: text(
    'Si le fournisseur existe déjà (même téléphone ou même nom)',
    'If the supplier already exists (same phone or name)',
    'إذا كان المورد موجودًا (نفس الهاتف أو نفس الاسم)',
  ),
  labor_prices: text(
    'Si le tarif existe déjà (même catégorie, marque, modèle et réparation)',
    'If the price already exists (same category, brand, model and repair)',
    'إذا كان السعر موجودًا (نفس الفئة والعلامة والموديل والإصلاح)',
  ),
};
export const updateQuantities = text('Mettre à jour les quantités', 'Update the quantities', 'تحديث الكميات');
export const checking = text(
  'Vérification de toutes les lignes…',
  'Checking every row…',
  'جارٍ التحقق من كل الأسطر…',
);
export const checkFile = text('Vérifier le fichier', 'Check the file', 'التحقق من الملف');
/**
 * Giving up an import and undoing one are different actions and have different words in each
 * language: "Abandonner" here, "Annuler" in `undoImport`. The results in `outcomes` keep the same
 * pair, with `cancelled` for the first and `undone` for the second.
 */
export const discard = text('Abandonner', 'Discard', 'التخلّي عن الاستيراد');
export const sameFile = text(
  'Ce fichier a déjà été importé le {date}.',
  'This file was already imported on {date}.',
  'تم استيراد هذا الملف من قبل بتاريخ {date}.',
);
export const unreadSheets = text(
  "Ces feuilles ont d'autres colonnes et ne seront pas importées : {names}. Importez-les dans un fichier à part.",
  'These sheets have other columns and will not be imported: {names}. Import them from a file of their own.',
  'هذه الأوراق لها أعمدة مختلفة ولن تُستورد: {names}. استوردها من ملف منفصل.',
);
/**
 * The labels follow a colon, so the sentence stays correct whether one field is missing or
 * several.
 */
export const fieldsMissing = text(
  'Associez une colonne à : {labels}',
  'Map a column to: {labels}',
  'اربط عمودًا بـ: {labels}',
);

// The result of the check.
export const line = text('Ligne', 'Line', 'السطر');
export const ok = text('OK', 'OK', 'سليم');

/**
 * `rows` and `processed` are left out because they have no name of their own: they fill the
 * placeholders of `progress`, as in "Importing: 150 / 400 rows". Any other total added to
 * `ImportTotal` needs a name here to compile.
 */
export const totalNames: Readonly<Record<Exclude<ImportTotal, 'rows' | 'processed'>, Text>> = {
  valid: text('Valides', 'Valid', 'صالحة'),
  errors: text('Erreurs', 'Errors', 'أخطاء'),
  duplicates: text('Doublons détectés', 'Duplicates found', 'تكرارات مكتشفة'),
  created: text('Créés', 'Created', 'مُنشأة'),
  updated: text('Mis à jour', 'Updated', 'مُحدَّثة'),
  skipped: text('Ignorés', 'Skipped', 'متجاهَلة'),
  reverted: text('Annulés', 'Reverted', 'مُلغاة'),
  kept: text('Conservés', 'Kept', 'محتفَظ بها'),
};

// The import itself and its result.
export const progress = text(
  'Import en cours : {processed} / {rows} lignes',
  'Importing: {processed} / {rows} rows',
  'جارٍ الاستيراد: الأسطر المعالجة {processed} من {rows}',
);
/** What belongs to a branch. The rest of a file is for the whole shop. */
export const goesToBranch: Partial<Record<ImportType, Text>> = {
  parts: text(
    'Les quantités vont dans le stock de la succursale {branch}.',
    'The quantities go to the stock of the branch {branch}.',
    'تُسجَّل الكميات في مخزون الفرع {branch}.',
  ),
  open_cases: text(
    'Les réparations vont dans la succursale {branch}.',
    'The repairs go to the branch {branch}.',
    'تُضاف الإصلاحات إلى الفرع {branch}.',
  ),
};
export const mayLeave = text(
  'Vous pouvez quitter la page, une notification vous préviendra à la fin.',
  'You can leave this page; a notification will tell you when it ends.',
  'يمكنك مغادرة الصفحة، سيصلك إشعار عند الانتهاء.',
);
/**
 * A failed import is not described as rolled back: its text tells the user that the rows already
 * imported remain and can be undone. The keys are inferred, so unlike the records above, this
 * object is not checked against a list of codes here.
 */
export const outcomes = {
  completed: text('Import terminé.', 'Import finished.', 'انتهى الاستيراد.'),
  failed: text(
    "L'import s'est arrêté sur une erreur. Les lignes déjà importées peuvent être annulées.",
    'The import stopped on an error. Rows already imported can be undone.',
    'توقف الاستيراد بسبب خطأ. يمكن إلغاء الأسطر التي تم استيرادها.',
  ),
  cancelled: text('Import abandonné.', 'Import discarded.', 'تم التخلّي عن الاستيراد.'),
  undone: text('Import annulé.', 'Import undone.', 'تم إلغاء الاستيراد.'),
};
export const undoing = text('Annulation en cours…', 'Undoing…', 'جارٍ الإلغاء…');
export const downloadErrors = text('Télécharger les erreurs', 'Download the errors', 'تنزيل الأخطاء');
export const undoImport = text('Annuler cet import', 'Undo this import', 'إلغاء هذا الاستيراد');
export const newImport = text('Nouvel import', 'New import', 'استيراد جديد');
/**
 * The count stands after a colon, so no noun has to agree with it. This matters most in Arabic,
 * where the form of a noun depends on the number.
 */
export const keptRows = text(
  "Conservés car modifiés ou utilisés depuis l'import : {kept}",
  'Kept because changed or used since the import: {kept}',
  'محتفَظ بها لأنها عُدّلت أو استُعملت بعد الاستيراد: {kept}',
);
/**
 * `LastImport` fills in the date, and leaves the whole sentence out when `undoableUntil` gives
 * none.
 */
export const undoWindow = text(
  "Annulation possible jusqu'au {date}.",
  'Can be undone until {date}.',
  'يمكن الإلغاء حتى {date}.',
);
