/*
 * Keeps the summary figures on customer rows in step with their repairs, payments and sales. A
 * change in one of the followed tables is traced to the customers it concerns, and `bringUpToDate`
 * reads their rows together and groups them. The account figures come from `readCustomerAccounts`,
 * while `visitsOf` works out counts, average and dates from the grouped rows without touching the
 * database.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { accountFigures, readCustomerAccounts } from '#features/payments/data/index.ts';
import { type Rule, through } from './settle.ts';

type Repair = Row<typeof cases>;
/**
 * A visit after the first, when a repair has come back.
 */
type Return = Row<typeof caseCycles>;
type Sale = Row<typeof sales>;

/** Each customer's totals: how many repairs and sales, and what they paid and owe. */
export const customerFigures: Rule = {
  follows: [
    through(cases, 'customerId'),
    through(payments, 'customerId'),
    through(sales, 'customerId'),
    // Whoever paid for a repair may no longer be its customer, but their figures change all the same.
    {
      table: paymentAllocations,
      // Goes from the allocation to its payment and takes the customer from there, not from the
      // repair. Payments without a customer concern nobody and drop out.
      concerned: (ids) =>
        sql`SELECT DISTINCT payment.customer_id AS id FROM ${paymentAllocations} share
            JOIN ${payments} payment ON payment.id = share.payment_id
            WHERE share.id IN ${ids} AND payment.customer_id IS NOT NULL`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const own = sql`customer_id IN ${ids}`;
    const accounts = await readCustomerAccounts(shop.tx, shop.tenantId, ids);
    const repairs = groupBy(await shop.find(cases, own), (row) => row.customerId);
    // Only completed sales count, so one that leaves this status also leaves the average and the
    // visit dates.
    const bought = groupBy(
      await shop.find(sales, sql`${own} AND status = 'completed'`),
      (row) => row.customerId,
    );
    // Visits hold no customer here, so they are found through the repairs. The first visit is left
    // out because `receivedAt` of the repair already stands for it.
    const returns = groupBy(
      await shop.find(caseCycles, sql`number > 1 AND case_id IN (SELECT id FROM ${cases} WHERE ${own})`),
      ({ caseId }) => caseId,
    );
    for (const customer of await shop.find(customers, sql`id IN ${ids}`)) {
      const theirs = repairs.get(customer.id) ?? [];
      const cameBack = theirs.flatMap(({ id }) => returns.get(id) ?? []);
      // Every customer found must have an entry in `accounts`. Missing repairs, returns or sales
      // simply count as empty lists.
      await shop.updateIfChanged(customers, customer, {
        ...accountFigures(accounts.get(customer.id)!),
        ...visitsOf(theirs, cameBack, bought.get(customer.id) ?? []),
      });
    }
  },
};

function visitsOf(repairs: readonly Repair[], returns: readonly Return[], bought: readonly Sale[]) {
  const billed = [...repairs.map(({ billedTotal }) => billedTotal), ...bought.map(({ total }) => total)];
  // Free repairs and sales do not lower the average: repairs of 3000 and 0 with a sale of 1500
  // make two tickets, so 4500 / 2 = 2250. A repair that came back is still one ticket, with the
  // total of all its visits.
  const tickets = billed.filter((amount) => amount > 0).length;
  const open = repairs.filter(({ status }) => !isClosedStatus(status));
  const visits = [
    ...repairs.map(({ receivedAt }) => receivedAt),
    ...returns.map(({ openedAt }) => openedAt),
    ...bought.map(({ soldAt }) => soldAt),
  ];
  // Both conditions guard against empty input: without tickets the division would be by zero, and
  // without visits `Math.min` and `Math.max` would return infinities instead of null.
  return {
    averageTicket: tickets > 0 ? mulDiv(sumOf(billed), 1, tickets) : 0,
    casesCount: repairs.length,
    openCasesCount: open.length,
    closedCasesCount: repairs.length - open.length,
    reopenCount: sumOf(repairs, ({ reopenCount }) => reopenCount),
    firstVisitAt: visits.length > 0 ? Math.min(...visits) : null,
    lastVisitAt: visits.length > 0 ? Math.max(...visits) : null,
  };
}
