/*
 * Builds day-count wordings with `plural`, whose arguments are the French, English and Arabic
 * forms in that order. Arabic spells out one and two in words, so those forms mostly have no
 * {count}.
 */
import { plural } from '../plural.ts';

/**
 * Arabic says "no delay" at zero.
 */
export const daysLate = plural(
  { one: '{count} jour de retard', other: '{count} jours de retard' },
  { one: '{count} day late', other: '{count} days late' },
  {
    zero: 'بدون تأخير',
    one: 'متأخر يومًا واحدًا',
    two: 'متأخر يومين',
    few: 'متأخر {count} أيام',
    many: 'متأخر {count} يومًا',
    other: 'متأخر {count} يوم',
  },
);

/**
 * At zero the Arabic reads "late today", unlike `daysLate`.
 */
export const overdueDays = plural(
  { one: 'En retard {count} jour', other: 'En retard {count} jours' },
  { one: 'Overdue {count} day', other: 'Overdue {count} days' },
  {
    zero: 'متأخر اليوم',
    one: 'متأخر يومًا',
    two: 'متأخر يومين',
    few: 'متأخر {count} أيام',
    many: 'متأخر {count} يومًا',
    other: 'متأخر {count} يوم',
  },
);

/**
 * French and English abbreviate the unit, so `other` alone serves all numbers.
 */
export const dayCountShort = plural(
  { other: '{count} j' },
  { other: '{count} d' },
  {
    zero: '{count} يوم',
    one: 'يوم',
    two: 'يومان',
    few: '{count} أيام',
    many: '{count} يومًا',
    other: '{count} يوم',
  },
);
