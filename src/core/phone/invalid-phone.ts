/*
 * Holds one message in three languages for a phone number that is invalid.
 */
import { text } from '#core/l10n/text.ts';

export const invalidPhone = text(
  'Numéro de téléphone invalide.',
  'Invalid phone number.',
  'رقم الهاتف غير صالح.',
);
