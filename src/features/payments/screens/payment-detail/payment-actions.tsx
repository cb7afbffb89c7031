/*
 * Builds the buttons for a payment: reprinting, reversing and deleting it, after the corrections
 * of its repair if it has one. `PaymentActions` works out the payment's own entries first, then
 * picks the component that renders them. An entry that does not apply stays in the array as
 * `false`, and `MoneyActions` takes the list with those gaps.
 */
import { mdiDeleteOutline, mdiPrinter, mdiSwapHorizontal } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { nowProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { type MoneyAction, MoneyActions } from '../../components/money-actions.tsx';
import { useRepairCorrections } from '../../components/use-repair-corrections.ts';
import type { CaseBalance } from '../../data/case-balance.ts';
import { canDeletePayment } from '../../data/delete-payment.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import { paymentSettingsProvider } from '../../data/payment-settings.ts';
import { canReverse } from '../../data/reversal.ts';
import { reprintReceipt } from '../../texts.ts';
import { askToDeletePayment, reversePayment } from '../corrections/payment-corrections.ts';
import { reverse } from '../corrections/texts.ts';
import { hasReceipt, printReceipt } from '../receipt/print-receipt.ts';

/** What can still be done about a payment, and about the repair that it was for. */
export function PaymentActions({ payment }: { payment: PaymentDetail }) {
  const own = usePaymentCorrections(payment);
  // The choice is between two components, not around a hook: `useRepairCorrections` is given a
  // balance here, and React needs a component to call the same hooks on each render.
  return payment.caseBalance ? (
    <ActionsWithRepair repair={payment.caseBalance} own={own} />
  ) : (
    <MoneyActions actions={own} />
  );
}

interface ActionsWithRepairProps {
  repair: CaseBalance;
  own: readonly (MoneyAction | false)[];
}

function ActionsWithRepair({ repair, own }: ActionsWithRepairProps) {
  return <MoneyActions actions={[...useRepairCorrections(repair, 'payment-detail'), ...own]} />;
}

function usePaymentCorrections(payment: PaymentDetail): (MoneyAction | false)[] {
  const t = useText();
  const container = useContainer();
  const close = useClose();
  const permissions = useWatch(currentPermissionsProvider);
  const { ownerSameDayDelete } = useWatch(paymentSettingsProvider);
  const now = useWatch(nowProvider);
  const zone = useWatch(shopZoneProvider);
  // Deleting needs the member's right as well as the shop's setting; `canDeletePayment` then adds
  // the condition that depends on the time and the zone.
  const mayDelete = permissions.has('payments.delete') && ownerSameDayDelete;
  // Reversing is left out once `reversal` is set or when `held.amount` is 0, even for a member who
  // has the right.
  return [
    hasReceipt(payment) && {
      label: t(reprintReceipt),
      icon: mdiPrinter,
      intent: 'print',
      worksOffline: true,
      onPress: () => printReceipt(container, payment),
      testId: 'payment-detail-receipt',
    },
    permissions.has('payments.reverse') &&
      canReverse(payment) &&
      !payment.reversal &&
      payment.held.amount !== 0 && {
        label: t(reverse),
        icon: mdiSwapHorizontal,
        intent: 'danger',
        onPress: () => reversePayment(container, payment.id),
        testId: 'payment-detail-reverse',
      },
    mayDelete &&
      canDeletePayment(payment, now, zone) && {
        label: t(deleteLabel),
        icon: mdiDeleteOutline,
        intent: 'danger',
        worksOffline: true,
        // The panel shows the payment being deleted, so it closes after a truthy answer and stays
        // open after a falsy one.
        async onPress() {
          if (await askToDeletePayment(container, payment)) close();
        },
        testId: 'payment-detail-delete',
      },
  ];
}
