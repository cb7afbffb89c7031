/*
 * Holds what the guided tour says at each stop, and the labels of its bubble.
 */
import { text } from '#core/l10n/text.ts';
import type { TourStep } from '#core/ui/tour-target.ts';

/**
 * `satisfies` makes a step without a message a type error, and so is a message for an unknown
 * step. The order of the stops comes from `tourSteps`, not from here.
 */
export const messages = {
  scan: text(
    'Cherchez ou scannez ici : téléphone, nom, référence, IMEI.',
    'Search or scan here: phone, name, reference, IMEI.',
    'ابحث أو امسح الباركود هنا: الهاتف، الاسم، المرجع، IMEI.',
  ),
  newCase: text(
    "Créez une réparation en moins d'une minute.",
    'Create a repair in under a minute.',
    'أنشئ إصلاحًا في أقل من دقيقة.',
  ),
  cases: text(
    'Suivez toutes les réparations en cours.',
    'Follow every repair in progress.',
    'تابع كل الإصلاحات الجارية.',
  ),
  sync: text("Ici, l'état de la synchronisation.", 'Sync status lives here.', 'هنا حالة المزامنة.'),
  settings: text(
    "Ajoutez vos imprimantes et retrouvez les réglages de l'atelier dans Paramètres.",
    "Add your printers and find the shop's rules in Settings.",
    'أضف طابعاتك واطّلع على إعدادات الورشة من الإعدادات.',
  ),
} satisfies Record<TourStep, unknown>;

/**
 * `n` counts from 1, and `m` counts only the steps whose element was visible at the start: three
 * of five give “Step 1 of 3”.
 */
export const position = text('Étape {n} sur {m}', 'Step {n} of {m}', 'الخطوة {n} من {m}');
export const skip = text('Passer la visite', 'Skip the tour', 'تخطّي الجولة');
export const done = text('Terminer', 'Done', 'إنهاء');
