import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** The days of the week, starting with the first one in Algeria. */
export const weekdays = codes({
  sat: text('Samedi', 'Saturday', 'السبت'),
  sun: text('Dimanche', 'Sunday', 'الأحد'),
  mon: text('Lundi', 'Monday', 'الاثنين'),
  tue: text('Mardi', 'Tuesday', 'الثلاثاء'),
  wed: text('Mercredi', 'Wednesday', 'الأربعاء'),
  thu: text('Jeudi', 'Thursday', 'الخميس'),
  fri: text('Vendredi', 'Friday', 'الجمعة'),
});

export type Weekday = CodeOf<typeof weekdays>;
