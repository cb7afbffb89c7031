/*
 * Lays out one payment as a card, with the icon of its method at the start and the amount at the
 * end. A payment without a method gets the general cash icon.
 */
import { mdiCashMultiple } from '@mdi/js';
import { Icon } from '#core/ui/icon.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { paymentMethodIcons } from '../../components/payment-icons.ts';
import { PaymentMarks } from '../../components/payment-marks.tsx';
import { PaymentAmount, usePaymentLine } from '../../components/payment-row.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';

/** One payment in the list on a phone. The day is in the heading above. */
export function PaymentCard({ payment }: { payment: PaymentListItem }) {
  // `usePaymentLine` is a hook, so its call must stay unconditional even though it sits among the
  // props.
  return (
    <ListCard
      start={<Icon path={payment.method ? paymentMethodIcons[payment.method] : mdiCashMultiple} />}
      title={<PaymentMarks payment={payment} />}
      details={usePaymentLine(payment, { showsRepair: true, showsCustomer: true, inDay: true })}
      end={<PaymentAmount payment={payment} />}
    />
  );
}
