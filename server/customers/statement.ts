/*
 * Builds a customer's account statement by replaying their whole history. Four readers turn
 * repairs, sales, payments and write-offs into signed movements, which are merged in order of
 * time. Those before the period add up to the opening balance, and those within it become entries
 * with a running balance. Nothing is stored, so a past statement stays the same only as long as
 * each movement keeps its date and amount.
 */
import { groupBy, sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { money } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import { creditLeft } from '#features/payments/data/index.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { Customer } from './customer-columns.ts';

/** Something that changed what a customer owes. Positive amounts increase it. */
interface Movement {
  /**
   * Milliseconds since the epoch. It decides both the order and the period an entry falls in.
   */
  readonly at: number;
  readonly kind: string;
  readonly reference: string;
  readonly amount: number;
  readonly cycle?: number;
  /**
   * Set for repairs only, and true while the current visit has no closing time.
   */
  readonly pending?: boolean;
  readonly method?: string | null;
}

/** What a customer owed at the start of a period, everything that changed it, and what they owe at the end. */
export async function readStatement(
  shop: ShopWriter,
  customer: Customer,
  period: Period,
): Promise<JsonObject> {
  const { start, end } = periodBounds(period);
  const movements = await movementsOf(shop, customer.id);
  // The start belongs to the period and the end does not, so neighbouring periods never count a
  // movement twice.
  const within = movements.filter(({ at }) => at >= start && at < end);
  const opening = sumOf(
    movements.filter(({ at }) => at < start),
    ({ amount }) => amount,
  );
  // Changed while the entries are mapped, so the movements must already be sorted and
  // `closing_balance` must stay below `entries` in the object. With an opening of 500, a repair of
  // 2000 and a payment of -1500, the entries show 2500 and 1000, and the closing balance is 1000.
  let balance = opening;
  return {
    from: period.from,
    to: period.to,
    currency: 'DZD',
    opening_balance: opening,
    entries: within.map(({ at, kind, reference, amount, cycle, pending, method }) => {
      balance += amount;
      return {
        date: new Date(at).toISOString(),
        kind,
        reference,
        cycle,
        pending,
        method,
        balance,
        debit: Math.max(0, amount),
        credit: Math.max(0, -amount),
      };
    }),
    total_debit: sumOf(within, ({ amount }) => Math.max(0, amount)),
    total_credit: sumOf(within, ({ amount }) => Math.max(0, -amount)),
    closing_balance: balance,
  };
}

async function movementsOf(shop: ShopWriter, customerId: string): Promise<Movement[]> {
  const movements = await Promise.all([
    repaired(shop, customerId),
    bought(shop, customerId),
    paid(shop, customerId),
    givenUp(shop, customerId),
  ]);
  // The sort is stable: movements of the same moment stay in the order of the list above, with
  // repairs before sales, payments and write-offs.
  return movements
    .flat()
    .filter(({ amount }) => amount !== 0)
    .sort((a, b) => a.at - b.at);
}

/**
 * The cost of each visit, on the day when it ended. Repairs in progress do not count yet, so past months never change.
 */
async function repaired(shop: ShopWriter, customerId: string): Promise<Movement[]> {
  const own = sql`customer_id = ${customerId}`;
  const repairs = await shop.find(cases, sql`${own} AND is_demo = 0`);
  const ofRepairs = sql`case_id IN (SELECT id FROM ${cases} WHERE ${own})`;
  const cycles = groupBy(await shop.find(caseCycles, ofRepairs), ({ caseId }) => caseId);
  return repairs.flatMap(({ id, reference, currentCycle, closedAt, billedTotal }) => {
    // Visits before the current one have their own bill. The current visit gets what remains of
    // the repair's total, so all visits together add up to exactly that total: with 9000 billed
    // and earlier visits of 4000 and 2000, it counts 3000. An open visit is dated now, which keeps
    // it out of periods that are already over.
    const earlier = (cycles.get(id) ?? []).filter(({ number }) => number < currentCycle);
    const current = {
      at: closedAt ?? shop.now,
      cycle: currentCycle,
      amount: billedTotal - sumOf(earlier, (cycle) => cycle.billedTotal),
      pending: closedAt === null,
    };
    return [
      ...earlier.map((cycle) => ({
        at: cycle.closedAt ?? cycle.openedAt,
        cycle: cycle.number,
        amount: cycle.billedTotal,
        pending: false,
      })),
      current,
    ].map((entry) => ({ ...entry, kind: 'repair', reference }));
  });
}

/** Sales. A voided sale stays in its month, and its void is a movement of its own. */
async function bought(shop: ShopWriter, customerId: string): Promise<Movement[]> {
  return (await shop.find(sales, sql`customer_id = ${customerId}`)).flatMap(
    ({ soldAt, voidedAt, status, number: reference, total }) => {
      // The sale keeps its full amount even when voided. The void takes the same amount back on
      // its own date, or on the day of the sale if none is recorded, so the two cancel out.
      const sale = { at: soldAt, kind: 'sale', reference, amount: total };
      const voided = { at: voidedAt ?? soldAt, kind: 'void', reference, amount: -total };
      return status === 'voided' ? [sale, voided] : [sale];
    },
  );
}

/**
 * Payments, including what they left as credit. Credit that is spent is not a movement: it counted when it was paid in.
 */
async function paid(shop: ShopWriter, customerId: string): Promise<Movement[]> {
  // Finds the customer through the repair, not the payment, so money that somebody else paid for
  // this customer's repair counts here. It refers to `p` and works only inside the query below.
  const shares = sql`SELECT a.amount FROM ${paymentAllocations} a JOIN ${cases} r ON r.id = a.case_id
    WHERE a.payment_id = p.id AND ${notDeleted('a')} AND r.customer_id = ${customerId}`;
  const fields = pick(payments, 'type', 'receivedAt', 'number', 'method');
  // Adds up the parts of a payment that concern this customer: shares for their repairs, credit
  // left if the payment is their own, and the amount if it was for one of their sales. A payment
  // of 5000 with 3000 allocated to a repair and 2000 left as credit gives 5000.
  const rows = await shop.tx.all(
    sql`SELECT ${namesOf(fields, 'p')},
          coalesce((SELECT sum(amount) FROM (${shares})), 0) + iif(p.customer_id = ${customerId}, ${creditLeft}, 0)
            + iif(p.sale_id IN (SELECT id FROM ${sales} WHERE customer_id = ${customerId}), p.amount, 0) AS amount
        FROM ${payments} p WHERE ${liveRowsOf(shop.tenantId, 'p')} AND p.type <> 'write_off'
          AND (p.customer_id = ${customerId} OR EXISTS (${shares}))`,
    { ...fields, amount: money() },
  );
  // The sign is turned, since money received lowers the debt. A row whose sum is negative raises
  // it.
  return rows.map(({ type, receivedAt: at, number: reference, method, amount }) => ({
    at,
    kind: type === 'refund' || type === 'reversal' ? type : 'payment',
    reference,
    method,
    amount: -amount,
  }));
}

/**
 * Debts that were written off. If the customer pays later after all, that payment is a movement of its own. So is the end of a
 * write-off whose sale is voided later.
 */
async function givenUp(shop: ShopWriter, customerId: string): Promise<Movement[]> {
  const fields = pick(payments, 'receivedAt', 'number');
  // A deleted write-off is still read if it was deleted when its sale was voided or later, and
  // only then does `voided_at` come back filled. One deleted earlier, or whose sale was never
  // voided, is left out.
  const ofSales = await shop.tx.all(
    sql`SELECT ${namesOf(fields, 'p')}, p.amount, iif(p.deleted_at IS NULL, NULL, s.voided_at) AS voided_at
        FROM ${payments} p JOIN ${sales} s ON s.id = p.sale_id
        WHERE p.tenant_id = ${shop.tenantId} AND p.type = 'write_off' AND s.customer_id = ${customerId}
          AND (${notDeleted('p')} OR p.deleted_at >= s.voided_at)`,
    { ...fields, ...pick(payments, 'amount'), ...pick(sales, 'voidedAt') },
  );
  // Reads allocations, not whole payments, so a write-off spread over several repairs counts only
  // for those of this customer.
  const ofRepairs = await shop.tx.all(
    sql`SELECT ${namesOf(fields, 'p')}, a.amount, a.created_at FROM ${paymentAllocations} a
          JOIN ${payments} p ON p.id = a.payment_id JOIN ${cases} r ON r.id = a.case_id
        WHERE ${liveRowsOf(shop.tenantId, 'a')} AND p.type = 'write_off' AND r.customer_id = ${customerId}`,
    { ...fields, ...pick(paymentAllocations, 'amount', 'createdAt') },
  );
  // A negative allocation takes a loss back and is dated when it was entered, not when the debt
  // was written off, so earlier balances stay as they were. For a sale, a loss of 800 gives -800
  // on its own date and, if `voidedAt` is filled, 800 on the day of the void.
  return [
    ...ofRepairs.map((loss) => ({ ...loss, at: loss.amount > 0 ? loss.receivedAt : loss.createdAt })),
    ...ofSales.flatMap(({ voidedAt, ...loss }) => [
      { ...loss, at: loss.receivedAt },
      ...(voidedAt === null ? [] : [{ ...loss, at: voidedAt, amount: -loss.amount }]),
    ]),
  ].map(({ at, number: reference, amount }) => ({ at, kind: 'write_off', reference, amount: -amount }));
}
