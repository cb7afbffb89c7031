/*
 * Joins a customer's balance, money actions, payments and deleted payments in one section. The
 * outer component checks the permission and the inner one does the watching, so without
 * `payments.view` the inner component is not mounted and none of its providers are watched from
 * here. The balance goes both to the figures and to the actions, but each treats a missing one
 * differently.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { customerMoneyProvider, noCustomerMoney } from '../data/case-balance.ts';
import { customerPaymentsProvider } from '../data/list-payments.ts';
import { customerMoneyActions } from '../screens/actions/customer-money-actions.ts';
import * as texts from '../texts.ts';
import { CustomerBalance } from './customer-balance.tsx';
import { DeletedPayments } from './deleted-payments.tsx';
import { MoneyActions } from './money-actions.tsx';
import { PaymentRows } from './payment-rows.tsx';

/** A customer's payments, debts and credit, for members who may see money. */
export function CustomerPaymentsPanel({ customerId }: { customerId: string }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view');
  return maySee ? <CustomerPayments customerId={customerId} /> : null;
}

function CustomerPayments({ customerId }: { customerId: string }) {
  const t = useText();
  const money = useWatch(customerMoneyProvider(customerId)).data;
  // Until the balance is loaded, the actions work from `noCustomerMoney`, while `CustomerBalance`
  // gets the undefined value and shows dashes instead of zeros. `customerId` comes last in the
  // spread so that it wins over any id in the object before it. The second argument gives the test
  // id for each action by its key.
  const actions = useRecordActions(customerMoneyActions)(
    { ...(money ?? noCustomerMoney), customerId },
    {
      collect: 'customer-payments-add',
      refundCredit: 'customer-payments-refund',
      writeOffDebts: 'customer-payments-write-off',
    },
  );
  return (
    <Section title={t(texts.payments)} facts={<CustomerBalance money={money} />} testId="customer-payments">
      <Stack gap={2}>
        <MoneyActions actions={actions} offlineTestId="customer-payments-offline" />
        <PaymentRows payments={customerPaymentsProvider(customerId)} showsRepair />
        <DeletedPayments customerId={customerId} />
      </Stack>
    </Section>
  );
}
