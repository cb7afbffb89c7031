import { groupBy, sumOf } from '#core/data/group-by.ts';
import type { JsonObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { type Period, periodBounds } from '#core/time/period.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { Customer } from './merge-fields.ts';

/** Something that changed what a customer owes: above zero it adds to it. */
interface Movement {
  readonly at: number;
  readonly kind: string;
  readonly reference: string;
  readonly amount: number;
  readonly cycle?: number;
  readonly pending?: boolean;
  readonly method?: string | null;
}

/** What a customer owed at the beginning of some days, what changed it, and what they owe at the end. */
export async function readStatement(
  shop: ShopWriter,
  customer: Customer,
  period: Period,
): Promise<JsonObject> {
  const { start, end } = periodBounds(period);
  const movements = await movementsOf(shop, customer.id);
  const within = movements.filter(({ at }) => at >= start && at < end);
  const opening = sumOf(
    movements.filter(({ at }) => at < start),
    ({ amount }) => amount,
  );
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
  const own = sql`customer_id = ${customerId}`;
  const repairs = await shop.find(cases, sql`${own} AND is_demo = 0`);
  const ofRepairs = sql`case_id IN (SELECT id FROM ${cases} WHERE ${own})`;
  const cycles = groupBy(await shop.find(caseCycles, ofRepairs), ({ caseId }) => caseId);
  const billed = repairs.flatMap((repair) => {
    const own = cycles.get(repair.id) ?? [];
    const earlier = own.filter(({ number }) => number < repair.currentCycle);
    const current = own.find(({ number }) => number === repair.currentCycle);
    return [
      ...earlier.map(({ number, billedTotal, closedAt, openedAt }) => ({
        at: closedAt ?? openedAt,
        cycle: number,
        amount: billedTotal,
      })),
      {
        at: repair.closedAt ?? current?.openedAt ?? repair.receivedAt,
        cycle: repair.currentCycle,
        amount: repair.billedTotal - sumOf(earlier, ({ billedTotal }) => billedTotal),
        pending: repair.closedAt === null,
      },
    ].map((entry) => ({ ...entry, kind: 'repair', reference: repair.reference }));
  });
  const bought = (await shop.find(sales, sql`${own} AND status = 'completed'`)).map(
    ({ soldAt, number, total }) => ({ at: soldAt, kind: 'sale', reference: number, amount: total }),
  );
  // Credit that is spent was paid when it came in.
  const moved = await shop.find(payments, sql`${own} AND method IS NOT 'customer_credit'`);
  const writtenOff = moved.filter(({ type }) => type === 'write_off').map(({ id }) => id);
  const givenUp = groupBy(
    await shop.find(paymentAllocations, sql`payment_id IN ${writtenOff}`),
    ({ paymentId }) => paymentId,
  );
  const paid = moved.map(({ id, type, amount, receivedAt, number, method }) => ({
    at: receivedAt,
    kind: ['write_off', 'refund', 'reversal'].includes(type) ? type : 'payment',
    reference: number,
    method,
    // Somebody may have paid after all what was given up.
    amount: type === 'write_off' ? -sumOf(givenUp.get(id) ?? [], (share) => share.amount) : -amount,
  }));
  return [...billed, ...bought, ...paid].filter(({ amount }) => amount !== 0).sort((a, b) => a.at - b.at);
}
