/*
 * Arranges one payment as a `ListCard`, sharing its marks, amount and line of facts with
 * `PaymentRow`, so a change to those pieces shows in both layouts.
 */
import { mdiCashMultiple } from '@mdi/js';
import { Icon } from '#core/ui/icon.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { PaymentListItem } from '../data/list-payments.ts';
import { paymentMethodIcons } from './payment-icons.ts';
import { PaymentMarks } from './payment-marks.tsx';
import { PaymentAmount, usePaymentLine } from './payment-row.tsx';

/** One payment in a list on a phone. */
export function PaymentCard({ payment }: { payment: PaymentListItem }) {
  // A payment may have no method; it then gets the general cash icon instead of a lookup in
  // `paymentMethodIcons`.
  return (
    <ListCard
      start={<Icon path={payment.method ? paymentMethodIcons[payment.method] : mdiCashMultiple} />}
      title={<PaymentMarks payment={payment} />}
      details={usePaymentLine(payment, true)}
      end={<PaymentAmount payment={payment} />}
    />
  );
}
