/*
 * Reads back what a booking left in the database: from the payment ids it goes to their
 * allocations, from these to the repairs, and over customer_id to the customer. It copies stored
 * totals and calculates none, so the booking must have brought them up to date before the call.
 */
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { Member } from '../accounts/member.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { visibleRow } from '../sync/visible-rows.ts';

/** The answer to a device after money was booked: the payments, and the figures that changed with them. */
export async function bookedMoney(shop: ShopWriter, member: Member, paymentIds: readonly string[]) {
  const seen = async (table: SyncedTable, ids: readonly string[]) => {
    const rows = await Promise.all(ids.map((id) => visibleRow(shop.tx, member, table.name, id)));
    // The answer can hold fewer rows than ids, since those for which visibleRow finds nothing are
    // left out.
    return rows.filter((row) => row !== undefined);
  };
  const shares = await shop.find(paymentAllocations, sql`payment_id IN ${paymentIds}`);
  const repairs = await shop.find(cases, sql`id IN ${shares.map(({ caseId }) => caseId)}`);
  const payers = sql`SELECT customer_id FROM ${payments} WHERE id IN ${paymentIds}`;
  // Takes the first customer found, so the payments of one call are expected to share theirs; with
  // none, the answer has no customer key.
  const [customer] = await shop.find(customers, sql`id IN (${payers})`);
  return {
    payments: await seen(payments, paymentIds),
    allocations: await seen(
      paymentAllocations,
      shares.map(({ id }) => id),
    ),
    cases: repairs.map(({ id, billedTotal, paidTotal, balance }) => ({
      id,
      balance,
      billed_total: billedTotal,
      paid_total: paidTotal,
    })),
    ...(customer && {
      customer: {
        id: customer.id,
        balance: customer.balanceCache,
        debts: customer.debtTotal,
        credit: customer.creditCache,
      },
    }),
  };
}
