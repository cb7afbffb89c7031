/*
 * Holds the phone screen's own texts, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const whatItIsFor = text(
  'Il sert à vous connecter et à recevoir les codes par SMS. Un code est envoyé au nouveau numéro pour le vérifier.',
  'You sign in with it and receive SMS codes on it. A code is sent to the new number to check it.',
  'يُستعمل لتسجيل الدخول واستلام الرموز عبر الرسائل القصيرة. يُرسَل رمز إلى الرقم الجديد للتحقق منه.',
);
export const newNumber = text('Nouveau numéro', 'New number', 'الرقم الجديد');
/**
 * Shown at the phone field when the typed number equals the session's and was not just confirmed
 * here.
 */
export const alreadyYours = text(
  "C'est déjà votre numéro.",
  'This is already your number.',
  'هذا هو رقمك الحالي.',
);
