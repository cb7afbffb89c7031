import { changedValues } from '#core/db/changed-values.ts';
import { readRow } from '#core/db/read-rows.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { accountFigures, readCustomerAccount } from './customer-account.ts';

/**
 * Runs `work`, which may write bills, payments or sales, and changes the totals in the customer's row by the
 * difference. The server will come to the same totals.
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
  if (customerId === null) return work();
  const read = () =>
    Promise.all([
      readRow(tx, customers, tenantId, customerId),
      readCustomerAccount(tx, tenantId, customerId),
    ]);
  // What stood before is read first, along with what `work` reads itself.
  const [[stood, before], result] = await Promise.all([read(), work()]);
  if (!stood) return result;
  const [now, after] = await read();
  if (!now) return result;
  // Only the difference is applied: this device may not know the repairs of other branches, so its own sums can be
  // incomplete.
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
