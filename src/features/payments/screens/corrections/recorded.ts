import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { paymentRecorded } from '../../texts.ts';
import type { Wording } from './correct-money.tsx';

/** Tells which payments were made: `Paiement PAY-000012 enregistré`. False if somebody changed their mind. */
export function recorded(payments: readonly RecordedPayment[] | false): Wording | false {
  return (
    payments && { text: paymentRecorded, values: { number: payments.map(({ number }) => number).join(', ') } }
  );
}
