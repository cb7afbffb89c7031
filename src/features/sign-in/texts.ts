/*
 * Holds the sign-in texts in French, English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

// Texts that several of these screens share. Other texts are beside the screens that use them.

export const signInLabel = text('Se connecter', 'Sign in', 'تسجيل الدخول');
export const createAccount = text('Créer un compte', 'Create an account', 'إنشاء حساب');

/**
 * The button of the phone page when a code is needed; otherwise that button uses a general text.
 */
export const getCode = text('Recevoir le code', 'Get the code', 'استلام الرمز');
export const enterCode = text('Entrez le code', 'Enter the code', 'أدخل الرمز');
export const smsCode = text('Code SMS', 'SMS code', 'رمز SMS');
export const codeLabel = text('Code', 'Code', 'الرمز');

/**
 * The example PINs are repeated in each language, so a change concerns all three strings.
 */
export const pinTooSimple = text(
  'Code trop simple : évitez 1234 ou 0000.',
  'Too simple: avoid 1234 or 0000.',
  'الرمز بسيط جدًا: تجنّب 1234 أو 0000.',
);
export const pinsDiffer = text(
  'Les deux codes PIN ne correspondent pas.',
  "The two PINs don't match.",
  'رمزا PIN غير متطابقين.',
);
