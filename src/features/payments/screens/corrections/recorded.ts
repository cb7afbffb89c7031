import type { Text } from '#core/l10n/text.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import type { Wording } from './correct-money.tsx';

/** Tells what was booked: `Remboursement PAY-000012 enregistré`. False if somebody changed their mind. */
export function recorded(text: Text, payments: readonly RecordedPayment[] | false): Wording | false {
  return payments && { text, values: { number: payments.map(({ number }) => number).join(', ') } };
}
