/*
 * Puts a payment's method and type into words for documents, where a payment without a method
 * reads as cash.
 */
import { type PaymentMethod, type PaymentType, paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import type { DocumentTexts } from '../document-texts.ts';

interface Payment {
  readonly method: PaymentMethod | null;
  readonly type: PaymentType;
}

export function paymentMethodWords(t: DocumentTexts, { method }: Pick<Payment, 'method'>): string {
  return t.join(paymentMethods.labels[method ?? 'cash']);
}

/** The method and type of a payment: `Espèces · Acompte` */
export function paymentWords(t: DocumentTexts, payment: Payment): string {
  // The Set below prints a word once if method and type read the same in the document's language.
  const words = [paymentMethodWords(t, payment), t.join(paymentTypes.labels[payment.type])];
  return [...new Set(words)].join(' · ');
}
