/*
 * Binds the functions that read money to live queries of a shop, a repair or a customer. Each
 * provider pairs a reading function with an empty value of its own, such as 0, an empty list or
 * undefined. The SQL for lists is in `listPayments`, which gets only a condition on the alias `p`
 * from here. The list by days depends on the chosen period and on the clock.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { liveBy, state } from '#core/providers/index.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';
import { shopIdProvider, shopQueryBy } from '#core/shop/shop-query.ts';
import { clockProvider } from '#core/time/clock.ts';
import { periodBounds, periodOf, refreshPeriod } from '#core/time/period.ts';
import { readCaseBalance, readCustomerMoney } from './case-balance.ts';
import { readCustomerCredit } from './customer-credit.ts';
import { readPaymentDetail } from './payment-detail.ts';
import { listPayments } from './payment-list.ts';

// Money, live: a payment that is made anywhere shows here at once.

export const customerCreditProvider = shopQueryBy('customerCredit', 0, readCustomerCredit);

export const customerMoneyProvider = shopQueryBy(
  'customerMoney',
  { openCases: [], credit: 0 },
  readCustomerMoney,
);

export const caseBalanceProvider = queryOfCase('caseBalance', undefined, readCaseBalance);

export const casePaymentsProvider = queryOfCase('casePayments', [], (read, tenantId, caseId) =>
  listPayments(read, tenantId, sql`p.case_id = ${caseId}`),
);

export const customerPaymentsProvider = shopQueryBy('customerPayments', [], (read, tenantId, id: string) =>
  listPayments(read, tenantId, sql`p.customer_id = ${id}`),
);

export const paymentDetailProvider = shopQueryBy('paymentDetail', undefined, readPaymentDetail);

/** The days whose payments are listed. */
export const paymentsPeriodProvider = state('paymentsPeriod', (ref) =>
  periodOf('today', ref.read(clockProvider)()),
);

export const paymentListProvider = liveBy('paymentList', shopIdProvider, [], (ref, tenantId) => {
  const period = ref.watch(paymentsPeriodProvider);
  // The clock is read as a function and called later, so holding it here does not fix a time.
  const now = ref.read(clockProvider);
  return ref.watch(appDatabaseProvider).watch((read) => {
    // The bounds are worked out inside the callback, so each run of the query takes "today" from
    // the clock at that moment. A payment received exactly at `end` is left out.
    const { start, end } = periodBounds(refreshPeriod(period, now()));
    return listPayments(read, tenantId, sql`p.received_at >= ${start} AND p.received_at < ${end}`);
  });
});
