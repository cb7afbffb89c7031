import { sumOf } from '#core/data/group-by.ts';
import type { DocumentedPayment } from './case-documents-data.ts';

/** The payment as it was at a moment, with the parts that the repair has released since. */
export function asItWas(payment: DocumentedPayment, at: number): DocumentedPayment {
  const { amount, credited, wholeAmount, givenBack = [] } = payment;
  const later = sumOf(
    givenBack.filter((part) => part.at > at),
    (part) => part.amount,
  );
  return wholeAmount === undefined
    ? { ...payment, credited: credited - later }
    : { ...payment, amount: amount + later };
}
