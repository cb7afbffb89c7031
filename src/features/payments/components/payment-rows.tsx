import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { type LiveProvider, useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import type { PaymentListItem } from '../data/list-payments.ts';
import { openPayment } from '../screens/payment-detail/open-payment.tsx';
import { noPayments, paymentsNotLoaded } from '../texts.ts';
import { PaymentRow } from './payment-row.tsx';

const paymentsComeHere = text(
  'Les paiements de ce client apparaîtront ici.',
  "This customer's payments will appear here.",
  'ستظهر دفعات هذا الزبون هنا.',
);

interface PaymentRowsProps {
  payments: LiveProvider<readonly PaymentListItem[]>;
  /** Says also whose payment each is and for which repair, where the page does not. */
  showsOwner?: boolean;
}

/** The payments of a repair or a customer in a `Section`. A press opens one. */
export function PaymentRows({ payments, showsOwner = false }: PaymentRowsProps) {
  const t = useText();
  const container = useContainer();
  const { status, data } = useWatch(payments);
  if (!data) {
    return status === 'error' ? (
      <LoadErrorView
        detail={t(paymentsNotLoaded)}
        onRetry={() => container.refresh(payments)}
        retryTestId="payments-load-retry"
      />
    ) : (
      <Skeleton variant="list" count={3} padding={0} testId="payments-loading" />
    );
  }
  if (data.length === 0) {
    return (
      <div>
        <Note size="m">{t(noPayments)}</Note>
        {showsOwner && <Note>{t(paymentsComeHere)}</Note>}
      </div>
    );
  }
  return (
    <div>
      {data.map((payment) => (
        <PaymentRow
          key={payment.id}
          payment={payment}
          showsOwner={showsOwner}
          onPress={() => openPayment(container, payment.id)}
        />
      ))}
    </div>
  );
}
