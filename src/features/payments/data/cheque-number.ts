import type { PaymentMethod } from '#core/codes/payments.ts';
import { type Text, text } from '#core/l10n/text.ts';

const numberMissing = text(
  'Le numéro de chèque est obligatoire.',
  'The cheque number is required.',
  'رقم الصك إلزامي.',
);

/** A cheque can only be found again by its number, so that is required. */
export function chequeWithoutNumber(method: PaymentMethod | undefined, reference: string): Text | undefined {
  return method === 'cheque' && reference.trim() === '' ? numberMissing : undefined;
}
