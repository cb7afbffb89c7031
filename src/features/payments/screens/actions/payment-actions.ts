import { mdiDeleteOutline, mdiPrinter, mdiSwapHorizontal } from '@mdi/js';
import { deleteLabel } from '#core/l10n/messages.ts';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { needsConnection } from '../../components/server-needed-notice.tsx';
import type { PaymentListItem } from '../../data/list-payments.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import { canReverse } from '../../data/reversal.ts';
import { reprintReceipt } from '../../texts.ts';
import { askToDeletePayment, reversePayment } from '../corrections/payment-corrections.ts';
import { reverse } from '../corrections/texts.ts';
import { hasReceipt, printReceipt } from '../receipt/print-receipt.ts';

/** Whether the shop still holds some of the payment. Lists do not know, so there it counts as held. */
const isHeld = (payment: PaymentListItem | PaymentDetail) =>
  !('held' in payment) || (payment.held.amount !== 0 && !payment.reversal);

/** What can be done with a payment, from a list or where it is shown in full. */
export const paymentActions = {
  receipt: {
    label: reprintReceipt,
    icon: mdiPrinter,
    intent: 'print',
    fits: hasReceipt,
    run: printReceipt,
  },
  reverse: {
    label: reverse,
    icon: mdiSwapHorizontal,
    intent: 'danger',
    needs: ['payments.reverse'],
    fits: (payment) => canReverse(payment) && isHeld(payment),
    offline: needsConnection,
    run: (container, { id }) => reversePayment(container, id),
  },
  remove: {
    label: deleteLabel,
    icon: mdiDeleteOutline,
    intent: 'danger',
    needs: ['payments.delete'],
    run: askToDeletePayment,
  },
} satisfies Record<string, RecordAction<PaymentListItem | PaymentDetail>>;
