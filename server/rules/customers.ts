import { isClosedStatus } from '#core/codes/cases.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { readCustomerCredits } from '#features/payments/data/customer-credit.ts';
import { type Rule, through } from './settle.ts';

type Repair = Row<typeof cases>;
type Sale = Row<typeof sales>;
type Payment = Row<typeof payments>;

/** What each customer brought, paid and owes. */
export const customerFigures: Rule = {
  follows: [
    through(cases, 'customerId'),
    through(payments, 'customerId'),
    through(sales, 'customerId'),
    // Who paid for a repair may not be its customer any more.
    {
      table: paymentAllocations,
      concerned: (ids) =>
        sql`SELECT DISTINCT payment.customer_id AS id FROM ${paymentAllocations} share
            JOIN ${payments} payment ON payment.id = share.payment_id
            WHERE share.id IN ${ids} AND payment.customer_id IS NOT NULL`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const own = sql`customer_id IN ${ids}`;
    const credits = await readCustomerCredits(shop.tx, shop.tenantId, ids);
    const repairs = groupBy(await shop.find(cases, sql`${own} AND is_demo = 0`), (row) => row.customerId);
    const bought = groupBy(
      await shop.find(sales, sql`${own} AND status = 'completed'`),
      (row) => row.customerId,
    );
    const paid = groupBy(await shop.find(payments, own), (row) => row.customerId);
    for (const customer of await shop.find(customers, sql`id IN ${ids}`)) {
      const figures = figuresOf(
        repairs.get(customer.id) ?? [],
        bought.get(customer.id) ?? [],
        paid.get(customer.id) ?? [],
      );
      const creditCache = Math.max(0, credits.get(customer.id) ?? 0);
      await shop.updateIfChanged(customers, customer, { ...figures, creditCache });
    }
  },
};

function figuresOf(repairs: readonly Repair[], bought: readonly Sale[], paid: readonly Payment[]) {
  // Credit that is spent was money when it came in.
  const moved = paid.filter(({ method }) => method !== 'customer_credit');
  const originals = new Map(paid.map((payment) => [payment.id, payment]));
  const isWriteOff = ({ type, reversedPaymentId }: Payment) =>
    type === 'write_off' || originals.get(reversedPaymentId ?? '')?.type === 'write_off';
  const received = moved.filter((payment) => !isWriteOff(payment));

  const billed = [...repairs.map(({ billedTotal }) => billedTotal), ...bought.map(({ total }) => total)];
  const totalBilled = sumOf(billed, (amount) => amount);
  const tickets = billed.filter((amount) => amount > 0).length;
  const open = repairs.filter(({ status }) => !isClosedStatus(status));
  const visits = [...repairs.map(({ receivedAt }) => receivedAt), ...bought.map(({ soldAt }) => soldAt)];
  const payments = received.filter(({ amount, isReversed }) => amount > 0 && !isReversed);
  const owedFor = (sale: Sale) =>
    sale.total -
    sumOf(
      paid.filter(({ saleId }) => saleId === sale.id),
      ({ amount }) => amount,
    );
  return {
    totalBilledCache: totalBilled,
    totalPaidCache: sumOf(received, ({ amount }) => amount),
    balanceCache: totalBilled - sumOf(moved, ({ amount }) => amount),
    debtTotal:
      sumOf(repairs, ({ balance, status }) => (status === 'cancelled' ? 0 : Math.max(0, balance))) +
      sumOf(bought, (sale) => Math.max(0, owedFor(sale))),
    averageTicket: tickets > 0 ? mulDiv(totalBilled, 1, tickets) : 0,
    casesCount: repairs.length,
    openCasesCount: open.length,
    closedCasesCount: repairs.length - open.length,
    reopenCount: sumOf(repairs, ({ reopenCount }) => reopenCount),
    firstVisitAt: visits.length > 0 ? Math.min(...visits) : null,
    lastVisitAt: visits.length > 0 ? Math.max(...visits) : null,
    lastPaymentAt: payments.length > 0 ? Math.max(...payments.map(({ receivedAt }) => receivedAt)) : null,
  };
}
