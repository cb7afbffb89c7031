/*
 * Reads the payments of a shop as list rows and offers them as live lists: for one repair, for one
 * customer, and for a span of days. The three lists share one query and differ only in the SQL
 * condition that they hand to it. The span of days takes two steps: a state holds the chosen
 * period, and a service moves it along with the current time. The list by days watches that
 * service, so a new choice or a new day rebuilds it.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import { liveBy, service, state } from '#core/providers/index.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';
import { shopIdProvider, shopQueryBy } from '#core/shop/shop-query.ts';
import { clockProvider } from '#core/time/clock.ts';
import { nowProvider } from '#core/time/now.ts';
import { periodBounds, periodOf, refreshPeriod } from '#core/time/period.ts';

const fields = {
  ...pick(
    payments,
    'id',
    'number',
    'customerId',
    'caseId',
    'saleId',
    'branchId',
    'amount',
    'stampDutyAmount',
  ),
  ...pick(payments, 'method', 'type', 'reference', 'note', 'receivedAt', 'receivedBy', 'isReversed'),
  ...pick(payments, 'localDirty'),
};

/**
 * The three added names come from left joins, so each is null when the payment has no matching row
 * there. Their keys answer to the aliases in the query, as `customerName` does to `customer_name`:
 * rename both together.
 */
const shape = {
  ...fields,
  customerName: nullable(string()),
  caseReference: nullable(string()),
  receivedByName: nullable(string()),
};

/** One payment as lists show it. */
export type PaymentListItem = Shaped<typeof shape>;

/** The payments `p` of a shop that meet a condition, the last first. */
export function listPayments(read: Reader, tenantId: string, condition: Sql): Promise<PaymentListItem[]> {
  // Conditions are written against the alias `p`. The id decides between payments received at the
  // same moment, so that their order does not change between reads.
  return read.all(
    sql`SELECT ${namesOf(fields, 'p')}, cu.name AS customer_name, c.reference AS case_reference,
          u.name AS received_by_name
        FROM ${payments} p LEFT JOIN ${cases} c ON c.id = p.case_id
        LEFT JOIN ${customers} cu ON cu.id = p.customer_id LEFT JOIN ${users} u ON u.id = p.received_by
        WHERE ${liveRowsOf(tenantId, 'p')} AND ${condition} ORDER BY p.received_at DESC, p.id DESC`,
    shape,
  );
}

export const casePaymentsProvider = queryOfCase('casePayments', [], (read, tenantId, caseId) =>
  listPayments(read, tenantId, sql`p.case_id = ${caseId}`),
);

export const customerPaymentsProvider = shopQueryBy('customerPayments', [], (read, tenantId, id: string) =>
  listPayments(read, tenantId, sql`p.customer_id = ${id}`),
);

/** The days whose payments are listed. */
export const paymentsPeriodProvider = state('paymentsPeriod', (ref) =>
  periodOf('today', ref.read(clockProvider)()),
);

/** The same as of now: at midnight, "today" is the next day. */
const shownPeriodProvider = service(
  'shownPaymentsPeriod',
  (ref) => refreshPeriod(ref.watch(paymentsPeriodProvider), ref.watch(nowProvider)),
  { whileWatched: true },
);

export const paymentListProvider = liveBy('paymentList', shopIdProvider, [], (ref, tenantId) => {
  // The end is not part of the period: a payment received exactly at `end` belongs to the next
  // one, so two adjoining periods never list it twice.
  const { start, end } = periodBounds(ref.watch(shownPeriodProvider));
  return ref
    .watch(appDatabaseProvider)
    .watch((read) => listPayments(read, tenantId, sql`p.received_at >= ${start} AND p.received_at < ${end}`));
});
