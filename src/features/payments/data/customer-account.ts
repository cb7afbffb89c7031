/*
 * Sums what customers were billed, paid, owe and have as credit from the local repairs, completed
 * sales and payments. One query brings the three kinds of rows into the same columns and groups
 * them by customer; a customer without rows gets zeros. `followCustomerMoney` reads these sums
 * before and after its work, adds the difference to the stored totals, and passes the result
 * through `accountFigures` to get column values.
 */
import { money, nullable, timestamp, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { unpaid } from '#core/money/unpaid-repairs.ts';
import { owedForSale } from '#core/money/unpaid-sales.ts';
import { creditLeft } from './customer-credit.ts';

const account = {
  billed: money(),
  paid: money(),
  balance: money(),
  debts: money(),
  credit: money(),
  lastPaymentAt: nullable(timestamp()),
};

/** A customer's totals, added up from all repairs, sales and payments that are known here. */
export type CustomerAccount = Shaped<typeof account>;

const noMoney: CustomerAccount = {
  billed: 0,
  paid: 0,
  balance: 0,
  debts: 0,
  credit: 0,
  lastPaymentAt: null,
};

/** These totals as the columns of the customer's row. */
export function accountFigures({ billed, paid, balance, debts, credit, lastPaymentAt }: CustomerAccount) {
  // Credit is the one figure kept from going below zero: a customer who overspent by 500 gets a
  // `creditCache` of 0, while `balanceCache` is stored as it comes.
  return {
    totalBilledCache: billed,
    totalPaidCache: paid,
    balanceCache: balance,
    debtTotal: debts,
    creditCache: Math.max(0, credit),
    lastPaymentAt,
  } satisfies PartialRow<typeof customers>;
}

/**
 * Adds up what customers were billed, have paid and owe. `balance` is what they owe less their credit; `debts` ignores
 * the credit.
 */
export async function readCustomerAccounts(
  read: Reader,
  tenantId: string,
  customerIds: readonly string[],
): Promise<ReadonlyMap<string, CustomerAccount>> {
  const own = (alias: string) => sql`${liveRowsOf(tenantId, alias)} AND customer_id IN ${customerIds}`;
  // `IS NOT` lets a payment without a method count as money; `<>` would give NULL and drop it.
  // Spent credit is left out because it was counted when it was first paid in.
  const isMoney = sql`type <> 'write_off' AND method IS NOT 'customer_credit'`;
  // The parts of the union match by position, so a new column needs the same place in each. With
  // an unpaid repair of 8000 and 3000 paid on account, `debts` is 8000, `credit` 3000 and
  // `balance` 5000.
  const rows = await read.all(
    sql`SELECT customer_id, sum(billed) AS billed, sum(paid) AS paid, sum(owed) - sum(credit) AS balance,
          sum(debt) AS debts, sum(credit) AS credit, max(paid_at) AS last_payment_at
        FROM (
          SELECT customer_id, billed_total AS billed, 0 AS paid, balance AS owed, iif(${unpaid}, balance, 0) AS debt,
            0 AS credit, NULL AS paid_at
          FROM ${cases} c WHERE ${own('c')}
          UNION ALL
          SELECT customer_id, total, 0, owed, max(0, owed), 0, NULL
          FROM (SELECT customer_id, total, ${owedForSale} AS owed
                FROM ${sales} s WHERE ${own('s')} AND status = 'completed')
          UNION ALL
          SELECT customer_id, 0, iif(${isMoney}, amount, 0), 0, 0, ${creditLeft},
            iif(${isMoney} AND amount > 0 AND type <> 'reversal' AND NOT is_reversed, received_at, NULL)
          FROM ${payments} p WHERE ${own('p')}
        ) GROUP BY customer_id`,
    { customerId: uuid(), ...account },
  );
  const known = new Map(rows.map(({ customerId, ...sums }) => [customerId, sums]));
  // Customers without any rows form no group, so they are filled in here. That gives every
  // requested id an entry, which `readCustomerAccount` relies on.
  return new Map(customerIds.map((id) => [id, known.get(id) ?? noMoney]));
}

export async function readCustomerAccount(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<CustomerAccount> {
  return (await readCustomerAccounts(read, tenantId, [customerId])).get(customerId)!;
}
