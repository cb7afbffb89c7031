/*
 * Supplies the two handlers that a list of payments needs: one opens a payment, the other shows a
 * menu for it. The menu starts with viewing, which reuses `open`, followed by whatever
 * `useRecordActions` offers for that payment.
 */
import { mdiEyeOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';
import { paymentActions } from '../actions/payment-actions.ts';
import { openPayment } from '../payment-detail/open-payment.tsx';
import { takeBack, view } from './texts.ts';

/** What can be done with a payment from a list. */
export function useRowActions() {
  const t = useText();
  const container = useContainer();
  const offer = useRecordActions(paymentActions);

  // `void` drops the promise, so a press does not wait for the payment to open.
  const open = ({ id }: PaymentListItem) => void openPayment(container, id);

  function showActions(payment: PaymentListItem, at?: { x: number; y: number }): void {
    const { id, number } = payment;
    const viewing = {
      label: t(view),
      icon: mdiEyeOutline,
      onPress: () => open(payment),
      testId: `payment-row-view-${id}`,
    };
    // Reprinting only gets a test id here, whereas reversing also gets its own label. The
    // payment's id in each test id tells the rows apart.
    const actions = offer(payment, {
      receipt: `payment-row-reprint-${id}`,
      reverse: { testId: `payment-row-reverse-${id}`, label: takeBack },
    });
    showMenu(container, { title: number, actions: [viewing, ...actions], at });
  }

  return { open, showActions };
}
