import { sumOf } from '#core/data/group-by.ts';
import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { creditLeft } from './customer-credit.ts';
import { readRefundables } from './refundable.ts';

/** Some money of a repair. */
export interface CaseShare {
  readonly caseId: string;
  readonly amount: number;
}

/** Some money of a counter sale. */
interface SaleShare {
  readonly saleId: string;
  readonly amount: number;
}

/** What can be taken back of a payment, in centimes. */
export interface HeldPayment {
  /** Below zero for a refund: its money comes in again. */
  readonly amount: number;
  /** What repairs had of it. */
  readonly shares: readonly CaseShare[];
  /** It was left as credit, and the credit paid for these repairs and sales: their customer owes that again. */
  readonly owedAgain: readonly (CaseShare | SaleShare)[];
  /** Some of it went back in another way than it came. */
  readonly isRefunded: boolean;
}

const notHeld = text(
  "L'argent de ce paiement a déjà été rendu ou utilisé.",
  'The money of this payment was already given back or used.',
  'سبق إرجاع مبلغ هذه الدفعة أو استعماله.',
);

/** A payment was to be taken back whose money the shop does not hold any more. */
export class MoneyNotHeld extends ExplainedError {
  override name = 'MoneyNotHeld';

  constructor(paymentId: string) {
    super(`MoneyNotHeld: ${paymentId}`, notHeld);
  }
}

type Payment = Pick<
  Row<typeof payments>,
  'id' | 'customerId' | 'saleId' | 'amount' | 'method' | 'type' | 'isReversed'
>;

const nothing: HeldPayment = { amount: 0, shares: [], owedAgain: [], isRefunded: false };

/**
 * What the shop still holds of a payment: not what it has given back in the same way. What went back otherwise has left the
 * till for good: of a cheque that bounces, all is taken back. Nobody takes back more, by a reversal or by deleting the payment.
 *
 *     const { amount } = await readHeldPayment(read, tenantId, payment);
 *     if (amount === 0) throw new Refusal(422, 'refund_exceeds_refundable');
 */
export async function readHeldPayment(
  read: Reader,
  tenantId: string,
  payment: Payment,
): Promise<HeldPayment> {
  const { id, customerId, saleId, amount, method, type, isReversed } = payment;
  if (isReversed || type === 'reversal') return nothing;
  const used = await readShares(read, sql`p.id = ${id}`);
  // A refund and a debt that was given up left nothing with the shop that could be gone.
  if (amount < 0 || type === 'write_off') return { ...nothing, amount, shares: used };
  if (saleId !== null)
    return { ...nothing, amount: Math.min(amount, await readPaidForSale(read, { id, saleId, method })) };

  const byCredit = sql`p.customer_id = ${customerId} AND p.method = 'customer_credit'`;
  const paidByCredit = method === 'customer_credit' ? [] : await readShares(read, byCredit);
  const caseIds = [...used, ...paidByCredit].map(({ caseId }) => caseId);
  const left = new Map(await readRefundables(read, caseIds, method));
  const refundable = await readRefundables(read, caseIds);
  const isRefunded = used.some((share) => share.amount > (refundable.get(share.caseId) ?? 0));
  /** As much of it as the repair still has, which then has less. */
  function taken({ caseId, amount: wanted }: CaseShare): CaseShare {
    const has = Math.max(0, left.get(caseId) ?? 0);
    const amount = Math.min(wanted, has);
    left.set(caseId, has - amount);
    return { caseId, amount };
  }

  const shares = used.map(taken);
  const unused = method === 'customer_credit' ? 0 : amount - sumOf(used, (share) => share.amount);
  const unspent = Math.min(unused, Math.max(0, unused + (await readOtherCredit(read, tenantId, payment))));
  let spent = unused - unspent;
  const owedAgain: (CaseShare | SaleShare)[] = [];
  for (const share of paidByCredit) {
    const again = taken({ ...share, amount: Math.min(share.amount, spent) });
    spent -= again.amount;
    if (again.amount > 0) owedAgain.push(again);
  }
  const soldForCredit = spent > 0 ? await readSoldForCredit(read, customerId) : [];
  for (const { saleId, amount } of soldForCredit) {
    const again = Math.min(amount, spent);
    spent -= again;
    if (again > 0) owedAgain.push({ saleId, amount: again });
  }
  const held = unspent + sumOf([...shares, ...owedAgain], (share) => share.amount);
  return { amount: held, shares, owedAgain, isRefunded };
}

/** What the customer has to pay once more where the payment is taken back. */
export function owedAgainBy({ owedAgain }: Pick<HeldPayment, 'owedAgain'>): number {
  return sumOf(owedAgain, ({ amount }) => amount);
}

/** What repairs have of payments `p`, those that were paid last first. */
function readShares(read: Reader, which: Sql): Promise<CaseShare[]> {
  return read.all(
    sql`SELECT a.case_id, sum(a.amount) AS amount FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id
        WHERE ${which} AND ${notDeleted('a')}
        GROUP BY a.case_id HAVING sum(a.amount) <> 0 ORDER BY max(p.received_at) DESC, a.case_id`,
    { caseId: uuid(), amount: money() },
  );
}

/** What a customer paid at the counter with their credit, the last sale first. */
function readSoldForCredit(read: Reader, customerId: string | null): Promise<SaleShare[]> {
  return read.all(
    sql`SELECT sale_id, sum(amount) AS amount FROM ${payments}
        WHERE customer_id = ${customerId} AND sale_id IS NOT NULL AND method = 'customer_credit' AND ${notDeleted()}
        GROUP BY sale_id HAVING sum(amount) > 0 ORDER BY max(received_at) DESC, sale_id`,
    { saleId: uuid(), amount: money() },
  );
}

/** What the customer would have left without this payment; below zero where they spent that of it. */
async function readOtherCredit(read: Reader, tenantId: string, { id, customerId }: Payment): Promise<number> {
  const others = await read.first(
    sql`SELECT coalesce(sum(${creditLeft}), 0) AS credit FROM ${payments} p
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${customerId} AND p.id <> ${id}`,
    { credit: money() },
  );
  return others!.credit;
}

/** By the same method, and with this payment, which may just have been deleted: what else became of it is asked. */
async function readPaidForSale(
  read: Reader,
  { id, saleId, method }: Pick<Payment, 'id' | 'saleId' | 'method'>,
): Promise<number> {
  const paid = await read.first(
    sql`SELECT coalesce(sum(amount), 0) AS amount FROM ${payments}
        WHERE sale_id = ${saleId} AND method IS ${method} AND (${notDeleted()} OR id = ${id})`,
    { amount: money() },
  );
  return Math.max(0, paid!.amount);
}
