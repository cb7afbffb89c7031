/*
 * Runs five queries that each select only contradictions, so an empty result means that the books
 * agree. Every row carries a label, the amount found and the amount expected, which lets one
 * mapping turn them all into text. Some queries recalculate a stored total from payments and their
 * allocations, others check that an amount stays within its limits.
 */
import { money, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { givenUpSince } from '#core/money/given-up.ts';

/**
 * Money that is counted twice or not at all, compared between payments, repairs, and what customers owe or have as
 * credit. Credit can never be negative. Neither can what a customer has paid, unless they got a refund for a cheque
 * that bounced, or were given their credit in cash.
 */
export async function unbalancedMoney(read: Reader): Promise<string[]> {
  const faults = await Promise.all(
    [repairs, leftBeside, bought, spentPayments, accounts].map((query) =>
      read.all(query, { what: string(), found: money(), expected: money() }),
    ),
  );
  return faults.flat().map(({ what, found, expected }) => `${what}: ${found}, not ${expected}`);
}

/**
 * Has to stand above the queries, which embed it as soon as the module loads. The condition on
 * deleted allocations is part of the join, so that each query can add its own WHERE. It brings the
 * aliases a and p with it.
 */
const share = sql`${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id AND a.deleted_at IS NULL`;

/**
 * Checks the stored paid total, then the balance, then that no closed repair has a negative
 * balance. The last part sets a floor for the money held: the refunds allocated to the repair,
 * plus refunds without a repair to customers who paid for it. With refunds of -500 in all, -500
 * held passes and -600 is reported. Write-offs count towards the paid total, but not as money
 * held.
 */
const repairs = sql`
  SELECT 'paid for repair ' || id AS what, paid_total AS found, paid AS expected FROM
    (SELECT c.*, (SELECT coalesce(sum(a.amount), 0) FROM ${share} WHERE a.case_id = c.id) AS paid FROM ${cases} c)
  WHERE deleted_at IS NULL AND paid_total <> paid
  UNION ALL
  SELECT 'balance of repair ' || id, balance, billed_total - paid_total FROM ${cases}
  WHERE deleted_at IS NULL AND balance <> billed_total - paid_total
  UNION ALL
  SELECT 'stuck on repair ' || id, balance, 0 FROM ${cases}
  WHERE deleted_at IS NULL AND balance < 0 AND status IN ('delivered', 'returned_unrepaired', 'cancelled')
  UNION ALL
  SELECT 'money held for repair ' || a.case_id, sum(a.amount) AS held, 0 FROM ${share}
  WHERE p.type <> 'write_off' GROUP BY a.case_id HAVING held < sum(iif(p.type = 'refund', a.amount, 0))
    + (SELECT coalesce(sum(r.amount), 0) FROM ${payments} r
       WHERE r.type = 'refund' AND r.case_id IS NULL AND r.deleted_at IS NULL
         AND r.customer_id IN (SELECT q.customer_id FROM ${paymentAllocations} b JOIN ${payments} q ON q.id = b.payment_id
                               WHERE b.case_id = a.case_id))`;

/** What was paid for a repair is no credit while that repair is owed for. */
const leftBeside = sql`
  SELECT 'credit of ' || p.number || ' beside the debt for repair ' || c.id AS what,
    min(cu.credit_cache, p.amount - (SELECT coalesce(sum(amount), 0) FROM ${paymentAllocations} a WHERE a.payment_id = p.id AND a.deleted_at IS NULL)) AS found,
    0 AS expected
  FROM ${cases} c JOIN ${payments} p ON p.case_id = c.id JOIN ${customers} cu ON cu.id = c.customer_id AND cu.id = p.customer_id
  WHERE c.deleted_at IS NULL AND c.balance > 0 AND p.deleted_at IS NULL AND p.amount > 0 AND NOT p.is_reversed
    AND p.type <> 'write_off' AND p.method <> 'customer_credit' AND found > 0
    AND c.status IN ('delivered', 'returned_unrepaired', 'cancelled') AND p.received_at >= ${givenUpSince}`;

/**
 * A sale may be partly paid, but not beyond its total: for 300, holding 200 passes and 350 is
 * reported. A voided sale expects 0, so any money still held for it shows up.
 */
const bought = sql`
  SELECT 'money held for sale ' || number AS what, held AS found, iif(status = 'voided', 0, total) AS expected FROM
    (SELECT s.*, (SELECT coalesce(sum(amount), 0) FROM ${payments} p WHERE p.sale_id = s.id AND p.deleted_at IS NULL) AS held
     FROM ${sales} s)
  WHERE held NOT BETWEEN 0 AND expected`;

/**
 * Multiplying by the sign lets one range serve both directions. For a payment of -200, allocations
 * of -150 become 150 and pass, while 50 becomes -50 and is reported.
 */
const spentPayments = sql`
  SELECT 'used of payment ' || p.number, sum(a.amount) AS used, p.amount FROM ${share}
  GROUP BY p.id HAVING used * sign(p.amount) NOT BETWEEN 0 AND abs(p.amount)`;

/**
 * Credit spent on a repair is subtracted through its allocation, so the second sum takes only
 * credit spent on sales; otherwise it would count twice. Someone who paid 1000, of which 600 went
 * to a repair billed at 600, and then spent 100 of credit on a sale of 100, has a credit of 300,
 * owes 0 and has a balance of -300.
 */
const accounts = sql`
  WITH account AS (
    SELECT id, credit_cache, balance_cache,
      (SELECT coalesce(sum(p.amount), 0) FROM ${payments} p WHERE p.customer_id = cu.id AND p.deleted_at IS NULL
         AND p.type <> 'write_off' AND p.method <> 'customer_credit' AND p.sale_id IS NULL)
      - (SELECT coalesce(sum(p.amount), 0) FROM ${payments} p WHERE p.customer_id = cu.id AND p.deleted_at IS NULL
           AND p.method = 'customer_credit' AND p.sale_id IS NOT NULL)
      - (SELECT coalesce(sum(a.amount), 0) FROM ${share} WHERE p.customer_id = cu.id AND p.type <> 'write_off') AS credit,
      (SELECT coalesce(sum(balance), 0) FROM ${cases} WHERE customer_id = cu.id AND deleted_at IS NULL)
      + (SELECT coalesce(sum(total - (SELECT coalesce(sum(amount), 0) FROM ${payments} p
                                      WHERE p.sale_id = s.id AND p.deleted_at IS NULL)), 0)
         FROM ${sales} s WHERE customer_id = cu.id AND status = 'completed' AND deleted_at IS NULL) AS owed
    FROM ${customers} cu WHERE deleted_at IS NULL
  )
  SELECT 'credit of customer ' || id AS what, credit_cache AS found, credit AS expected FROM account
  WHERE credit_cache <> credit
  UNION ALL
  SELECT 'balance of customer ' || id, balance_cache, owed - credit FROM account WHERE balance_cache <> owed - credit`;
