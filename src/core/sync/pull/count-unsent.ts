/*
 * Reads the outbox and the local tables once, and returns a function that applyPage runs over each
 * row before storing it. The function first puts the local bill in place of the server's, if there
 * is one, and then adds the unsent figures. Both are found by row id alone, whatever the table.
 * The reading must come before the page's rows are written, as it works from the balances that are
 * here now.
 */
import { groupBy } from '#core/data/group-by.ts';
import { json, nullable, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { WireRow } from '../wire.ts';

/**
 * Adds to the figures of the server's rows what was done here and never sent: payments, sales, and pieces that came or went. What
 * was tried before may be in them already. After a new fee the bill stays as it is here, as only the server can merge fees.
 */
export async function countUnsent(read: Reader): Promise<(row: WireRow) => WireRow> {
  // Ends within its WHERE, so that the query for the bills can go on with AND.
  const neverSent = sql`${outboxOps} WHERE state = 'pending' AND attempts = 0`;
  const shape = { id: nullable(uuid()), figures: json() };
  // The local balance already counts a new payment, so the debt before it was max(0, balance +
  // money): 50 paid on 30 leaves -20, and the debt falls by 30, not 50. A payment without a sale
  // raises the credit and its allocations lower it again: 50 received and 20 allocated leave 30.
  const [unsent, bills] = await Promise.all([
    // What was deleted or voided here is taken out of them again. A deposit for one repair leaves the debt for another.
    read.all(
      sql`WITH op AS (SELECT entity_id, iif(op = 'create', 1, -1) AS sign FROM ${neverSent}),
            paid AS (SELECT p.*, sign, sign * amount AS money FROM op JOIN ${payments} p ON p.id = entity_id),
            used AS (SELECT a.case_id, paid.customer_id, sign * a.amount AS money, c.balance
                     FROM paid JOIN ${paymentAllocations} a ON payment_id = paid.id JOIN ${cases} c ON c.id = a.case_id),
            sold AS (SELECT customer_id, sign * total AS money FROM op JOIN ${sales} s ON s.id = entity_id),
            moved AS (SELECT part_id, branch_id, qty FROM op JOIN ${stockMovements} m ON m.id = entity_id)
          SELECT case_id AS id, json_object('paid_total', money, 'balance', -money) AS figures FROM used
          UNION ALL SELECT customer_id, json_object('debt_total', max(0, balance) - max(0, balance + money),
            'credit_cache', -money) FROM used
          UNION ALL SELECT customer_id, json_object('total_paid_cache', money, 'balance_cache', -money,
            iif(sale_id IS NULL, 'credit_cache', 'debt_total'), iif(sale_id IS NULL, money, -money))
          FROM paid WHERE method IS NOT 'customer_credit'
          UNION ALL SELECT customer_id, json_object('total_billed_cache', money, 'balance_cache', money, 'debt_total', money) FROM sold
          UNION ALL SELECT part_id, json_object('qty_cache', qty) FROM moved
          UNION ALL SELECT part_id, json_object('branch_qty_cache', json_object(branch_id, qty)) FROM moved WHERE branch_id IS NOT NULL`,
      shape,
    ),
    read.all(
      sql`SELECT id, json_object('agreed_total', agreed_total, 'actual_total', actual_total, 'diagnosis_fees_total',
            diagnosis_fees_total, 'tax_total', tax_total, 'rounding_adjustment', rounding_adjustment, 'billed_total', billed_total) AS figures
          FROM ${cases} WHERE id IN (SELECT entity_id FROM ${neverSent} AND changes ->> 'extra_fees' IS NOT NULL)`,
      shape,
    ),
  ]);
  // Payments and sales without a customer end up under null, which matches no row.
  const addedTo = groupBy(unsent, ({ id }) => id);
  const billOf = new Map(bills.map(({ id, figures }) => [id, JSON.parse(figures) as WireRow]));
  return (row) => {
    const bill = billOf.get(String(row.id));
    // Unsent payments are not in this paid_total yet and come off below: a bill of 120 with 20
    // paid gives 100, and an unsent 50 then leaves 50.
    const billed = bill && { ...row, ...bill, balance: Number(bill.billed_total) - Number(row.paid_total) };
    const added = addedTo.get(String(row.id)) ?? [];
    return added.reduce((sum, { figures }) => plus(sum, JSON.parse(figures) as WireRow), billed ?? row);
  };
}

/**
 * Works through nested figures too: { a: 4 } plus { a: -1, b: 2 } gives { a: 3, b: 2 }, since a
 * missing one starts at 0.
 */
function plus(row: WireRow, figures: WireRow): WireRow {
  const sums = Object.entries(figures).map(([name, more]) => {
    const known = row[name] ?? 0;
    return [name, typeof more === 'number' ? Number(known) + more : plus(known as WireRow, more as WireRow)];
  });
  return { ...row, ...(Object.fromEntries(sums) as WireRow) };
}
