/*
 * Describes what can be done with a customer's money as a whole: take a payment, refund credit or
 * write off debts. Each entry names the right it needs and hands over to a dialog function, and
 * two of them also test whether the account gives them anything to do.
 */
import { mdiCashOff, mdiPlus, mdiUndo } from '@mdi/js';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { needsConnection } from '../../components/server-needed-notice.tsx';
import type { CustomerMoney } from '../../data/case-balance.ts';
import { debtsToWriteOff } from '../../data/write-off.ts';
import { collect } from '../../texts.ts';
import { refundCredit, writeOffDebts } from '../corrections/customer-corrections.tsx';
import * as corrections from '../corrections/texts.ts';
import { takeCustomerPayment } from '../customer-payment/take-customer-payment.tsx';

interface CustomerAccount extends CustomerMoney {
  readonly customerId: string;
}

/** Refunds and write-offs for a customer's account. */
export const customerMoneyActions = {
  collect: {
    label: collect,
    icon: mdiPlus,
    intent: 'positive',
    needs: ['payments.create'],
    offline: needsConnection,
    run: (container, { customerId }) => takeCustomerPayment(container, customerId),
  },
  refundCredit: {
    label: corrections.refundCredit,
    icon: mdiUndo,
    intent: 'warning',
    needs: ['payments.refund'],
    fits: ({ credit }) => credit > 0,
    offline: needsConnection,
    // The customer's id is split off because `refundCredit` takes it apart from the account's
    // figures.
    run: (container, { customerId, ...money }) => refundCredit(container, customerId, money),
  },
  writeOffDebts: {
    label: corrections.writeOffDebts,
    icon: mdiCashOff,
    intent: 'danger',
    needs: ['payments.write_off'],
    // Uses the list of debts itself as the test. A customer whose only debt is a repair still
    // being worked on gets an empty list, so the action does not fit, while one unpaid sale is
    // enough.
    fits: (money) => debtsToWriteOff(money).length > 0,
    offline: needsConnection,
    run: (container, { customerId, ...money }) => writeOffDebts(container, customerId, money),
  },
} satisfies Record<string, RecordAction<CustomerAccount>>;
