import { mdiCashOff, mdiPlus, mdiUndo } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { type CustomerMoney, customerMoneyProvider } from '../data/case-balance.ts';
import { customerPaymentsProvider } from '../data/list-payments.ts';
import { canWriteOff } from '../data/write-off.ts';
import { refundCredit, writeOffDebts } from '../screens/corrections/customer-corrections.ts';
import * as corrections from '../screens/corrections/texts.ts';
import { takeCustomerPayment } from '../screens/customer-payment/take-customer-payment.tsx';
import * as texts from '../texts.ts';
import { CustomerBalance } from './customer-balance.tsx';
import { type MoneyAction, MoneyActions } from './money-actions.tsx';
import { PaymentRows } from './payment-rows.tsx';

const nothing: CustomerMoney = { openCases: [], credit: 0 };

/** What a customer paid, owes and has left with the shop, for those who may see money. */
export function CustomerPaymentsPanel({ customerId }: { customerId: string }) {
  const maySee = useWatch(currentPermissionsProvider).has('payments.view');
  return maySee ? <CustomerPayments customerId={customerId} /> : null;
}

function CustomerPayments({ customerId }: { customerId: string }) {
  const t = useText();
  const money = useWatch(customerMoneyProvider(customerId)).data ?? nothing;
  return (
    <Section title={t(texts.payments)} facts={<CustomerBalance money={money} />} testId="customer-payments">
      <Stack gap={2}>
        <MoneyActions actions={useCustomerActions(customerId, money)} />
        <PaymentRows payments={customerPaymentsProvider(customerId)} showsOwner />
      </Stack>
    </Section>
  );
}

function useCustomerActions(customerId: string, money: CustomerMoney): (MoneyAction | false)[] {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  return [
    permissions.has('payments.create') && {
      label: t(texts.collect),
      icon: mdiPlus,
      intent: 'positive',
      onPress: () => takeCustomerPayment(container, customerId),
      testId: 'customer-payments-add',
    },
    permissions.has('payments.refund') &&
      money.credit > 0 && {
        label: t(corrections.refundCredit),
        icon: mdiUndo,
        intent: 'warning',
        onPress: () => refundCredit(container, customerId, money),
        testId: 'customer-payments-refund',
      },
    permissions.has('payments.write_off') &&
      money.openCases.some(canWriteOff) && {
        label: t(corrections.writeOffDebts),
        icon: mdiCashOff,
        intent: 'danger',
        onPress: () => writeOffDebts(container, customerId, money),
        testId: 'customer-payments-write-off',
      },
  ];
}
