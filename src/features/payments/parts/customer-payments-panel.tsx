/*
 * Shows a customer's debt and credit above the list of their payments, to viewers with the right
 * `payments.view`. The two figures and the list come from separate providers, each watched by
 * customer id, so they can arrive at different times. Loading, failure and retry concern the list
 * alone.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { customerMoneyProvider } from '../data/case-balance.ts';
import { customerPaymentsProvider } from '../data/payment-list.ts';
import * as texts from '../texts.ts';
import { PaymentRow } from './payment-row.tsx';

const owes = text('Doit', 'Owes', 'عليه');

/** What a customer paid, owes and has left with the shop, for those who may see money. */
export function CustomerPaymentsPanel({ customerId }: { customerId: string }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view');
  // The check sits in its own component because hooks cannot be called conditionally. Without the
  // right, `CustomerPayments` is never mounted, so its providers are not watched from here.
  return maySee ? <CustomerPayments customerId={customerId} /> : null;
}

function CustomerPayments({ customerId }: { customerId: string }) {
  const t = useText();
  const container = useContainer();
  // Until the money is read, the defaults make both figures 0 in a neutral tone.
  const { openCases = [], credit = 0 } = useWatch(customerMoneyProvider(customerId)).data ?? {};
  // The empty text needs data with no rows: while `data` is undefined, its length is not 0, so a
  // list that is still loading is not called empty. Rows that are present are drawn whatever the
  // status.
  const payments = useWatch(customerPaymentsProvider(customerId));
  const owed = sumOf(openCases, ({ balance }) => balance);
  return (
    <Section
      title={t(texts.payments)}
      facts={
        <Facts>
          <Fact label={t(owes)} large testId="customer-payments-debt">
            <MoneyText amount={owed} tone={owed > 0 ? 'debt' : 'neutral'} />
          </Fact>
          <Fact label={t(texts.credit)} large testId="customer-payments-credit">
            <MoneyText amount={credit} tone={credit > 0 ? 'credit' : 'neutral'} />
          </Fact>
        </Facts>
      }
      empty={payments.data?.length === 0 && t(texts.noPayments)}
      testId="customer-payments"
    >
      {payments.status === 'loading' && (
        <Skeleton variant="list" count={3} padding={0} testId="customer-payments-loading" />
      )}
      {payments.status === 'error' && (
        <LoadErrorView
          detail={t(texts.paymentsNotLoaded)}
          onRetry={() => container.refresh(customerPaymentsProvider(customerId))}
          retryTestId="customer-payments-load-retry"
        />
      )}
      {payments.data?.map((payment) => (
        <PaymentRow key={payment.id} payment={payment} showsOwner />
      ))}
    </Section>
  );
}
