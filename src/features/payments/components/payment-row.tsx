/*
 * Draws one payment as a row of a section and supplies the parts that `PaymentCard` reuses: the
 * coloured amount and the line of facts. `usePaymentLine` collects the facts in a fixed order and
 * joins them into one string, with switches for what the surrounding page already makes clear.
 */
import { mdiCashMultiple } from '@mdi/js';
import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { PaymentListItem } from '../data/list-payments.ts';
import { paymentMethodIcons } from './payment-icons.ts';
import { PaymentMarks } from './payment-marks.tsx';

interface PaymentRowProps {
  payment: PaymentListItem;
  /** Also names the repair, for pages that list payments of several repairs. */
  showsRepair?: boolean;
  /**
   * The result is ignored, so a handler may return anything, including a promise.
   */
  onPress?: () => unknown;
}

/** One payment in the list of a `Section`. */
export function PaymentRow({ payment, showsRepair = false, onPress }: PaymentRowProps) {
  // `usePaymentLine` is a hook although it is called inside the JSX, so this must stay free of
  // conditions and early returns before it.
  return (
    <SectionRow
      start={<Icon path={payment.method ? paymentMethodIcons[payment.method] : mdiCashMultiple} />}
      label={<PaymentMarks payment={payment} />}
      detail={usePaymentLine(payment, { showsRepair })}
      end={<PaymentAmount payment={payment} />}
      onPress={onPress}
      testId={`payment-tile-${payment.id}`}
    />
  );
}

export function PaymentAmount({ payment: { amount } }: { payment: PaymentListItem }) {
  // A negative amount, such as -500, takes the debt tone; 0 and 500 are neutral.
  return <MoneyText amount={amount} tone={amount < 0 ? 'debt' : 'neutral'} />;
}

/** One line that says when, how and by whom a payment was taken. */
export function usePaymentLine(
  payment: PaymentListItem,
  { showsRepair = false, showsCustomer = false, inDay = false },
): string {
  const t = useText();
  const format = useFormats();
  const { receivedAt, type, method, caseReference, saleNumber, customerName, receivedByName } = payment;
  // `inDay` shortens the date and time to the time alone, for lists where the day is known. A
  // switch that is off leaves `false` in its place, and a payment without a method leaves an empty
  // value. With `showsRepair`, a payment that has no repair reference falls back to its sale
  // number.
  const facts = [
    inDay ? format.time(receivedAt) : format.dateTime(receivedAt),
    t(paymentTypes.labels[type]),
    method && t(paymentMethods.labels[method]),
    showsRepair && (caseReference ?? saleNumber),
    showsCustomer && customerName,
    receivedByName,
  ];
  return joinFacts(facts);
}
