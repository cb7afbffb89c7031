import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { Member } from '../accounts/member.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { visibleRow } from '../sync/visible-rows.ts';

/** What a device learns at once of money that was booked: the payments, and the figures that follow from them. */
export async function bookedMoney(shop: ShopWriter, member: Member, paymentIds: readonly string[]) {
  const rows = await Promise.all(paymentIds.map((id) => visibleRow(shop.tx, member, payments.name, id)));
  const shares = sql`SELECT case_id FROM ${paymentAllocations} WHERE payment_id IN ${paymentIds}`;
  const repairs = await shop.find(cases, sql`id IN (${shares})`);
  const payers = sql`SELECT customer_id FROM ${payments} WHERE id IN ${paymentIds}`;
  const [customer] = await shop.find(customers, sql`id IN (${payers})`);
  return {
    payments: rows.filter((row) => row !== undefined),
    cases: repairs.map(({ id, billedTotal, paidTotal, balance }) => ({
      ...{ id, balance },
      ...{ billed_total: billedTotal, paid_total: paidTotal },
    })),
    ...(customer && {
      customer: { id: customer.id, balance: customer.balanceCache, credit: customer.creditCache },
    }),
  };
}
