/*
 * Words the counts met while signing in: the shops that share a phone number, and the attempts
 * left after a wrong code or PIN. Each entry is a full message, so it can be shown without other
 * text around it.
 */
import { plural } from '../plural.ts';

/**
 * In Arabic the question of which shop to open starts at two. For zero or one shop the sentence
 * only states the fact.
 */
export const phoneShopCount = plural(
  {
    one: 'Ce numéro appartient à {count} atelier — lequel ouvrir ?',
    other: 'Ce numéro appartient à {count} ateliers — lequel ouvrir ?',
  },
  {
    one: 'This number belongs to {count} shop.',
    other: 'This number belongs to {count} shops — which one to open?',
  },
  {
    zero: 'هذا الرقم لا يرتبط بأي ورشة.',
    one: 'هذا الرقم مرتبط بورشة واحدة.',
    two: 'هذا الرقم مرتبط بورشتين — أيهما تفتح؟',
    few: 'هذا الرقم مرتبط بـ {count} ورشات — أيها تفتح؟',
    many: 'هذا الرقم مرتبط بـ {count} ورشة — أيها تفتح؟',
    other: 'هذا الرقم مرتبط بـ {count} ورشة — أيها تفتح؟',
  },
);

/**
 * Zero is worded in all three languages, since the last wrong code leaves no attempts to count.
 */
export const wrongCodeAttemptsLeft = plural(
  {
    zero: 'Code incorrect. Aucun essai restant.',
    one: 'Code incorrect. Il vous reste {count} essai.',
    other: 'Code incorrect. Il vous reste {count} essais.',
  },
  {
    zero: 'Wrong code. No attempts left.',
    one: 'Wrong code. {count} attempt left.',
    other: 'Wrong code. {count} attempts left.',
  },
  {
    zero: 'الرمز غير صحيح. لا توجد محاولات متبقية.',
    one: 'الرمز غير صحيح. بقيت محاولة واحدة.',
    two: 'الرمز غير صحيح. بقيت محاولتان.',
    few: 'الرمز غير صحيح. بقيت {count} محاولات.',
    many: 'الرمز غير صحيح. بقيت {count} محاولة.',
    other: 'الرمز غير صحيح. بقيت {count} محاولة.',
  },
);

/**
 * Differs from `wrongCodeAttemptsLeft` in naming what follows, a lock. French and English have no
 * zero form here; Arabic has one.
 */
export const wrongPinAttemptsLeft = plural(
  {
    one: 'Code PIN incorrect. Encore {count} essai avant un blocage.',
    other: 'Code PIN incorrect. Encore {count} essais avant un blocage.',
  },
  {
    one: 'Wrong PIN. {count} attempt left before a lock.',
    other: 'Wrong PIN. {count} attempts left before a lock.',
  },
  {
    zero: 'رمز PIN غير صحيح. لم تبقَ أي محاولة قبل القفل.',
    one: 'رمز PIN غير صحيح. بقيت محاولة واحدة قبل القفل.',
    two: 'رمز PIN غير صحيح. بقيت محاولتان قبل القفل.',
    few: 'رمز PIN غير صحيح. بقيت {count} محاولات قبل القفل.',
    many: 'رمز PIN غير صحيح. بقيت {count} محاولة قبل القفل.',
    other: 'رمز PIN غير صحيح. بقيت {count} محاولة قبل القفل.',
  },
);
