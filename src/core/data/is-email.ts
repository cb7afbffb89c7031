import { text } from '#core/l10n/text.ts';

/** Whether a text without spaces around it has the form of an e-mail address. */
export function isEmail(written: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(written);
}

/** The message for an invalid one. */
export const invalidEmail = text(
  'Adresse e-mail invalide.',
  'Invalid email address.',
  'عنوان البريد الإلكتروني غير صالح.',
);
