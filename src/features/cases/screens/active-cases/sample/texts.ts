import { text } from '#core/l10n/text.ts';

export const removeSamples = text('Supprimer les exemples', 'Remove the samples', 'حذف الأمثلة');
export const samplesRemoved = text('Exemples supprimés.', 'Samples removed.', 'تم حذف الأمثلة.');

export const registerFirst = text(
  'Enregistrez le premier appareil de la journée.',
  'Register the first device of the day.',
  'سجّل أول جهاز لهذا اليوم.',
);
export const madeUpRepair = text(
  "Une réparation fictive pour essayer l'application. Elle reste sur cet appareil.",
  'A made-up repair to try the app. It stays on this device.',
  'إصلاح تجريبي لتجربة التطبيق. يبقى على هذا الجهاز فقط.',
);
export const loadSampleLabel = text('Charger un exemple', 'Load a sample', 'تحميل مثال');
export const sampleLoaded = text(
  'Exemple chargé : ouvrez MNT-DEMO-1 pour essayer.',
  'Sample loaded: open MNT-DEMO-1 to try it.',
  'تم تحميل المثال: افتح MNT-DEMO-1 للتجربة.',
);
export const sampleNotLoaded = text(
  "Impossible de charger l'exemple.",
  'The sample could not be loaded.',
  'تعذّر تحميل المثال.',
);
