/*
 * Watches a list of payments and shows one of three things: a placeholder or failure view while
 * there is no data, a note if the list is empty, or a pressable row for each payment. Callers pass
 * the provider rather than its data, so loading and failure are handled here for both the repair
 * and the customer section.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { LiveProvider } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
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
  /** Also names the repair of each payment, for pages that list payments of several repairs. */
  showsRepair?: boolean;
}

/** The payments of a repair or a customer in a `Section`. A press opens one. */
export function PaymentRows({ payments, showsRepair = false }: PaymentRowsProps) {
  const t = useText();
  const container = useContainer();
  const { data } = useWatch(payments);
  // Must come before the length check. An empty array is truthy and passes on to the note below,
  // so “no payments” is never mistaken for “not loaded”.
  if (!data) {
    return (
      <NoDataView
        of={payments}
        skeleton={{ variant: 'list', count: 3, testId: 'payments-loading' }}
        failed={{ detail: t(paymentsNotLoaded), retryTestId: 'payments-load-retry' }}
      />
    );
  }
  if (data.length === 0) {
    // `showsRepair` also stands for “this is a customer's page” here: the second note speaks of
    // “this customer” and would be out of place under a single repair.
    return (
      <div>
        <Note size="m">{t(noPayments)}</Note>
        {showsRepair && <Note>{t(paymentsComeHere)}</Note>}
      </div>
    );
  }
  // Rows keep the provider's order. The payment's id is the key and is all that `openPayment` is
  // given about the payment, along with the container.
  return (
    <div>
      {data.map((payment) => (
        <PaymentRow
          key={payment.id}
          payment={payment}
          showsRepair={showsRepair}
          onPress={() => openPayment(container, payment.id)}
        />
      ))}
    </div>
  );
}
