import { sumOf } from '#core/data/group-by.ts';
import { integer, money, nullable, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { Row } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type MoneyBack, moneyBackOf } from '#features/payments/data/index.ts';

// What a sale still holds: the parts that were taken from the stock and the money that was paid. Voiding gives them
// back.

const taken = { partId: uuid(), qty: integer(), unitCost: nullable(money()) };

/**
 * How many pieces of each part the sale took from the stock. Parts whose stock was not counted at the time are
 * missing.
 */
export function readTakenPieces(read: Reader, saleId: string): Promise<Shaped<typeof taken>[]> {
  return read.all(
    sql`SELECT part_id, -sum(qty) AS qty, max(unit_cost) AS unit_cost FROM ${standingMovements}
        WHERE part_id IN (SELECT part_id FROM ${saleLines} WHERE sale_id = ${saleId}) AND batch_id = ${saleId}
        GROUP BY part_id HAVING sum(qty) < 0 ORDER BY part_id`,
    taken,
  );
}

type Payment = Row<typeof payments>;

/**
 * The payments of a sale that were not reversed, without debts that were written off. If some of the credit spent on it
 * turned out not to exist, the server has taken that back from the sale, so the payments by credit are reduced by it.
 */
export async function readHeldTenders(read: Reader, tenantId: string, saleId: string): Promise<Payment[]> {
  const moved = await read.all(
    sql`SELECT * FROM ${payments} WHERE ${liveRowsOf(tenantId)} AND sale_id = ${saleId} ORDER BY received_at, id`,
    payments,
  );
  const isOfSale = ({ type, reversedPaymentId }: Payment) =>
    type === 'reversal' && reversedPaymentId === null;
  let missing = -sumOf(moved.filter(isOfSale), ({ amount }) => amount);
  return moved.flatMap((payment) => {
    if (payment.type === 'reversal' || payment.type === 'write_off' || payment.isReversed) return [];
    const gone = payment.method === 'customer_credit' ? Math.min(missing, payment.amount) : 0;
    missing -= gone;
    return gone < payment.amount ? { ...payment, amount: payment.amount - gone } : [];
  });
}

/** The debts of a sale that were written off. Once it is voided, nothing was ever owed. */
export const lossesOfSale = (saleId: string) =>
  sql`sale_id = ${saleId} AND type = 'write_off' AND ${notDeleted()}`;

/** What the customer gets back if the sale is voided. */
export const saleMoneyBackProvider = shopQueryBy(
  'saleMoneyBack',
  undefined,
  async (read, { tenantId }, saleId: string) => returnedFor(await readHeldTenders(read, tenantId, saleId)),
);

/** What these payments bring back, with their stamp duty. */
export function returnedFor(held: readonly Payment[]): MoneyBack {
  return moneyBackOf(
    held.map(({ method, amount, stampDutyAmount }) => ({ method, amount: amount + stampDutyAmount })),
  );
}

/** A payment of the opposite amount, which gives the money back. */
export function reversalOf({ id, customerId, saleId, amount, stampDutyAmount, currency, method }: Payment) {
  return {
    customerId,
    saleId,
    amount: -amount,
    stampDutyAmount: -stampDutyAmount,
    currency,
    method,
    type: 'reversal',
    reversedPaymentId: id,
  } as const;
}
