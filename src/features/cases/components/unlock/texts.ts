/*
 * Holds the words of the unlock field and its pattern pad, each given in French, English and
 * Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const title = text('Code / schéma de déverrouillage', 'Unlock code / pattern', 'رمز / نمط فتح القفل');
export const whoSeesIt = text(
  'Visible uniquement par les techniciens autorisés',
  'Visible only to authorised technicians',
  'لا يراه إلا التقنيون المخوَّلون',
);
export const noSecret = text('Aucun', 'None', 'بدون');
export const showCode = text('Afficher le code', 'Show code', 'إظهار الرمز');
export const hideCode = text('Masquer le code', 'Hide code', 'إخفاء الرمز');
/**
 * The limits are written out in each language, so a change of the allowed length must be made in
 * all three.
 */
export const invalidPattern = text(
  'Le schéma doit relier 4 à 9 points',
  'The pattern must connect 4 to 9 dots',
  'يجب أن يصل النمط بين 4 و9 نقاط',
);
export const whereItGoes = text(
  'Le code reste chiffré sur cet appareil et part au serveur à la prochaine synchronisation.',
  'The code stays encrypted on this device and goes to the server at the next sync.',
  'يبقى الرمز مشفّرًا على هذا الجهاز ويُرسل إلى الخادم عند المزامنة التالية.',
);
/**
 * The pad fills `{n}` with the dot's number, 1 to 9.
 */
export const dotNumber = text('Point {n}', 'Dot {n}', 'النقطة {n}');
export const clearPattern = text('Effacer le schéma', 'Clear pattern', 'مسح النمط');
