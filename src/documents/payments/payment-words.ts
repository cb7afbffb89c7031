import { type PaymentMethod, type PaymentType, paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import type { DocumentTexts } from '../document-texts.ts';

interface Payment {
  readonly method: PaymentMethod | null;
  readonly type: PaymentType;
}

/** How money was paid. Nothing was where the shop gave up what it was owed. */
export function paymentMethodWords(t: DocumentTexts, { method, type }: Payment): string {
  if (method === null && type === 'write_off') return t.join(paymentTypes.labels.write_off);
  return t.join(paymentMethods.labels[method ?? 'cash']);
}

/** The same with what it was for: `Espèces · Acompte` */
export function paymentWords(t: DocumentTexts, payment: Payment): string {
  const words = [paymentMethodWords(t, payment), t.join(paymentTypes.labels[payment.type])];
  return [...new Set(words)].join(' · ');
}
