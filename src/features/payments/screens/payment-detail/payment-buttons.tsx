/*
 * Shows what can be done with a payment and with the money of its repair, and adds a note where
 * the sale must be voided instead. `PaymentButtons` calls `offer` twice, once for the receipt and
 * once for the corrections, so that the repair's actions can stand between them.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { broughtBackLater } from '#core/l10n/brought-back.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { nowProvider } from '#core/time/now.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { MoneyActions } from '../../components/money-actions.tsx';
import { canDeletePayment } from '../../data/delete-payment.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import { paymentSettingsProvider } from '../../data/payment-settings.ts';
import { isOfWalkIn } from '../../data/reversal.ts';
import { paymentActions } from '../actions/payment-actions.ts';
import { useRepairMoneyActions } from '../actions/repair-money-actions.ts';
import { voidSaleInstead } from './texts.ts';

/** What can be done with a payment, and with the money of its repair. */
export function PaymentButtons({ payment }: { payment: PaymentDetail }) {
  const close = useClose();
  const { ownerSameDayDelete } = useWatch(paymentSettingsProvider);
  const now = useWatch(nowProvider);
  const zone = useWatch(shopZoneProvider);
  // Without a viewer the list is empty, and an empty list sets no limit below. A payment of branch
  // `b2` is ours for `[]` and for `['b2']`, but not for `['b1']`; one without a branch is ours for
  // anyone.
  const { branchIds = [] } = useWatch(viewerProvider) ?? {};
  const { branchId } = payment;
  // The money is in the drawer of that branch.
  const isOurs = branchId === null || branchIds.length === 0 || branchIds.includes(branchId);
  // Called for payments without a repair too, because a hook may not be skipped from one render to
  // the next.
  const ofRepair = useRepairMoneyActions(payment.caseBalance, 'payment-detail');
  const offer = useRecordActions(paymentActions);
  const corrections = offer(payment, {
    reverse: 'payment-detail-reverse',
    remove: isOurs &&
      ownerSameDayDelete &&
      canDeletePayment(payment, now, zone) && {
        testId: 'payment-detail-delete',
        // Closes the panel after a real deletion; otherwise the payment stays on screen.
        done: (isDeleted) => isDeleted && close(),
      },
  });
  return (
    <>
      <MoneyActions
        actions={[...offer(payment, { receipt: 'payment-detail-reprint' }), ...ofRepair, ...corrections]}
        offlineTestId="payment-detail-offline"
      />
      <VoidSaleInstead payment={payment} />
    </>
  );
}

/**
 * Says that the sale has to be voided, because the payment cannot be reversed alone. Shown to members who may do that.
 */
function VoidSaleInstead({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  const mayVoid = useWatch(currentPermissionsProvider).has('sales.void');
  // A payment that was reversed, or that is itself a reversal, gets no advice to void the sale.
  const isHeld = !payment.isReversed && payment.type !== 'reversal';
  // The sentence names the sale, so it is left out when the number is null.
  if (!mayVoid || !isHeld || !isOfWalkIn(payment) || payment.saleNumber === null) return null;
  const instead = t(voidSaleInstead, { number: isolate(payment.saleNumber) });
  return <Note>{`${instead} ${t(broughtBackLater)}`}</Note>;
}
