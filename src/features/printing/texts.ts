/*
 * Holds the printing texts that several screens share, such as the printer row, the printers
 * screen and the print dialog, which passes two of them on. Each constant gives the French,
 * English and Arabic words in that order.
 */
import { text } from '#core/l10n/text.ts';

export const printer = text('Imprimante', 'Printer', 'الطابعة');
export const addPrinter = text('Ajouter une imprimante', 'Add printer', 'إضافة طابعة');
/**
 * `{use}` stands inside the quotation marks of each language, so the value is filled in without
 * marks of its own.
 */
export const noPrinter = text(
  'Aucune imprimante « {use} » sur cet appareil.',
  'No "{use}" printer on this device.',
  'لا توجد طابعة «{use}» على هذا الجهاز.',
);
export const askForPrinter = text(
  "Un membre qui gère les paramètres de l'atelier peut en ajouter une.",
  'A member who manages the shop settings can add one.',
  'يمكن لعضو يدير إعدادات الورشة إضافة واحدة.',
);
export const setUp = text('Configurer', 'Set up', 'إعداد');
export const noPrinters = text(
  'Aucune imprimante configurée sur cet appareil.',
  'No printer set up on this device.',
  'لا توجد طابعة مُعدّة على هذا الجهاز.',
);
export const documentsAndPrinters = text(
  'Documents et imprimantes',
  'Documents and printers',
  'المستندات والطابعات',
);
export const defaultPrinter = text('Par défaut', 'Default', 'افتراضية');
export const testPage = text('Page de test', 'Test page', 'صفحة اختبار');
export const connectionUnsupported = text(
  "Ce type de connexion n'est pas encore pris en charge sur cet appareil.",
  'This connection type is not supported on this device yet.',
  'نوع الاتصال هذا غير مدعوم بعد على هذا الجهاز.',
);
/**
 * `{name}` takes the printer's name. The placeholder has to be spelled the same in the three
 * languages.
 */
export const notPrintedOn = text(
  "Impossible d'imprimer sur {name}. Vérifiez qu'elle est allumée et à portée.",
  'Could not print on {name}. Check that it is on and in range.',
  'تعذّرت الطباعة على {name}. تحقّق من أنها مشغّلة وفي المتناول.',
);
