/*
 * Holds the messages that people see about imports, each in French, English and Arabic. The
 * language follows from the position alone, so the order of the three arguments must stay the
 * same.
 */
import { text } from '#core/l10n/text.ts';
import type { FileFault } from './file/table.ts';

export const fileFaults = {
  too_large: text(
    'Fichier trop volumineux : 10 Mo au maximum, et 40 millions de caractères une fois ouvert. Divisez-le.',
    'The file is too large: 10 MB at most, and 40 million characters once it is opened. Split it.',
    'الملف كبير جدًا: 10 ميغابايت كحد أقصى، و40 مليون حرف بعد فتحه. قسّمه.',
  ),
  long_cell: text(
    'Une cellule contient plus de 32 767 caractères. Raccourcissez-la.',
    'A cell holds more than 32,767 characters. Shorten it.',
    'إحدى الخلايا تحتوي على أكثر من 32\u00a0767 حرفًا. اختصرها.',
  ),
  too_many_rows: text(
    'Trop de lignes : 20 000 au maximum. Divisez le fichier.',
    'Too many rows: 20,000 at most. Split the file.',
    'عدد الأسطر كبير جدًا: 20\u00a0000 كحد أقصى. قسّم الملف.',
  ),
  empty: text(
    'Aucune ligne à importer : la première ligne doit nommer les colonnes.',
    'No rows to import: the first row must name the columns.',
    'لا توجد أسطر للاستيراد: يجب أن يحتوي السطر الأول على أسماء الأعمدة.',
  ),
  unreadable: text(
    'Fichier illisible ou endommagé. Ouvrez-le dans Excel et enregistrez-le à nouveau.',
    'The file is damaged or cannot be read. Open it in Excel and save it again.',
    'الملف تالف أو تتعذر قراءته. افتحه في Excel واحفظه من جديد.',
  ),
  protected: text(
    'Ancien format Excel ou fichier protégé : enregistrez-le en XLSX, sans mot de passe.',
    'Old Excel format or protected file: save it as XLSX, without a password.',
    'صيغة Excel قديمة أو ملف محمي: احفظه بصيغة XLSX دون كلمة مرور.',
  ),
  other_kind: text(
    'Choisissez un fichier XLSX ou CSV.',
    'Choose an XLSX or CSV file.',
    'اختر ملف XLSX أو CSV.',
  ),
} satisfies Record<FileFault, unknown>;

export const columnsMissing = text(
  'Associez une colonne à chaque champ obligatoire.',
  'Map a column to each required field.',
  'اربط عمودًا بكل حقل إلزامي.',
);
/** The app looks again by itself. */
export const notNow = text(
  "Cet import a avancé entre-temps. Son état actuel s'affiche dans quelques secondes.",
  'This import has moved on. What has become of it shows in a few seconds.',
  'تقدّم هذا الاستيراد في هذه الأثناء. ستظهر حالته الحالية خلال ثوانٍ.',
);
export const undoOver = text(
  'Cet import ne peut plus être annulé.',
  'This import can no longer be undone.',
  'لم يعد بالإمكان إلغاء هذا الاستيراد.',
);
export const errorsColumn = text('Erreurs à corriger', 'Errors to correct', 'أخطاء للتصحيح');
/**
 * The names in braces are placeholders and stay untranslated. Only the French version has a space
 * before the colon, as French spelling asks for.
 */
export const wrongCell = text('{field} : {error}', '{field}: {error}', '{field}: {error}');
