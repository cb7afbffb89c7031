import { changedValues } from '#core/db/changed-values.ts';
import { readRow } from '#core/db/read-rows.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { accountFigures, readCustomerAccount } from './customer-account.ts';

/**
 * Does something that moves a customer's money, such as a bill, a payment or a sale, and changes by as much what their row
 * says of it: what they owe, paid and have left. The server comes to the same once it has heard of it.
 *
 *     await followCustomerMoney(tx, customerId, async () => {
 *       await tx.create(sales, sale);
 *       await tx.create(payments, payment);
 *     });
 */
export async function followCustomerMoney<T>(
  tx: SyncTransaction,
  customerId: string | null,
  work: () => Promise<T>,
): Promise<T> {
  const { tenantId } = tx.actor;
  const stood = customerId !== null && (await readRow(tx, customers, tenantId, customerId));
  if (!stood) return work();
  const before = await readCustomerAccount(tx, tenantId, customerId);
  const result = await work();
  const after = await readCustomerAccount(tx, tenantId, customerId);
  const now = await readRow(tx, customers, tenantId, customerId);
  if (!now) return result;
  // A device may know the repairs of some branches only: what it adds up itself is not the whole.
  const figures = accountFigures({
    billed: stood.totalBilledCache + after.billed - before.billed,
    paid: stood.totalPaidCache + after.paid - before.paid,
    balance: stood.balanceCache + after.balance - before.balance,
    debts: stood.debtTotal + after.debts - before.debts,
    credit: stood.creditCache + after.credit - before.credit,
    lastPaymentAt: after.lastPaymentAt === before.lastPaymentAt ? stood.lastPaymentAt : after.lastPaymentAt,
  });
  await tx.update(customers, customerId, changedValues<typeof customers>(now, figures));
  return result;
}
