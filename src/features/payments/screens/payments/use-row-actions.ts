import { mdiEyeOutline, mdiPrinter, mdiSwapHorizontal } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import type { MenuAction } from '#core/ui/menu/menu-action.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { needsConnection } from '../../components/server-needed-notice.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';
import { canReverse } from '../../data/reversal.ts';
import { reprintReceipt } from '../../texts.ts';
import { reversePayment } from '../corrections/payment-corrections.ts';
import { openPayment } from '../payment-detail/open-payment.tsx';
import { hasReceipt, printReceipt } from '../receipt/print-receipt.ts';
import { takeBack, view } from './texts.ts';

/** What can be done with a payment from a list. */
export function useRowActions() {
  const t = useText();
  const container = useContainer();
  const isOnline = useWatch(isOnlineProvider);
  const mayReverse = useWatch(currentPermissionsProvider).has('payments.reverse');

  const open = ({ id }: PaymentListItem) => void openPayment(container, id);

  function showActions(payment: PaymentListItem, at?: { x: number; y: number }): void {
    const { id, number } = payment;
    const actions: MenuAction[] = [
      {
        label: t(view),
        icon: mdiEyeOutline,
        onPress: () => open(payment),
        testId: `payment-row-view-${id}`,
      },
    ];
    if (hasReceipt(payment)) {
      actions.push({
        label: t(reprintReceipt),
        icon: mdiPrinter,
        onPress: () => printReceipt(container, payment),
        testId: `payment-row-reprint-${id}`,
      });
    }
    if (mayReverse && canReverse(payment)) {
      actions.push({
        label: t(takeBack),
        icon: mdiSwapHorizontal,
        intent: 'danger',
        ...(isOnline ? { onPress: () => reversePayment(container, id) } : { tooltip: t(needsConnection) }),
        testId: `payment-row-reverse-${id}`,
      });
    }
    showMenu(container, { title: number, actions, at });
  }

  return { open, showActions };
}
