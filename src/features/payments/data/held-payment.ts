import { sumOf } from '#core/data/group-by.ts';
import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { creditLeft } from './customer-credit.ts';
import { readRefundables } from './refundable.ts';

/** An amount of a payment that was used for a repair. */
export interface CaseShare {
  readonly caseId: string;
  readonly amount: number;
}

/** An amount of a payment that was used for a counter sale. */
interface SaleShare {
  readonly saleId: string;
  readonly amount: number;
}

/** How much of a payment can be taken back, in centimes. */
export interface HeldPayment {
  /** Negative for a refund: taking it back brings the money in again. */
  readonly amount: number;
  /** The amounts that repairs have used and would lose. */
  readonly shares: readonly CaseShare[];
  /**
   * The payment became credit, which paid for these repairs and sales, or was handed out in another way. The customer would owe
   * that again.
   */
  readonly owedAgain: readonly (CaseShare | SaleShare)[];
  /** Some of it was refunded by another method than it was paid. */
  readonly isRefunded: boolean;
}

const notHeld = text(
  "L'argent de ce paiement a déjà été rendu ou utilisé.",
  'The money of this payment was already given back or used.',
  'سبق إرجاع مبلغ هذه الدفعة أو استعماله.',
);

/** Somebody tried to take back a payment whose money is already refunded or spent. */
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
 * How much of a payment the shop still holds: no reversal or deletion can take back more. Refunds by the same method
 * are subtracted. Refunds by another method are not: if a cheque bounces, all of it is lost, even if some was given
 * back in cash.
 *
 *     const { amount } = await readHeldPayment(read, tenantId, payment);
 *     if (amount === 0) throw new Refusal(422, 'refund_exceeds_refundable');
 */
export async function readHeldPayment(
  read: Reader,
  tenantId: string,
  payment: Payment,
): Promise<HeldPayment> {
  const { id, saleId, amount, method, type, isReversed } = payment;
  if (isReversed || type === 'reversal') return nothing;
  const used = await readShares(read, sql`p.id = ${id}`);
  // A refund or a write-off brought no money in, so none of it can have been spent.
  if (amount < 0 || type === 'write_off') return { ...nothing, amount, shares: used };
  if (saleId === null) return readHeldOnAccount(read, tenantId, payment, used);
  return { ...nothing, amount: Math.min(amount, await readPaidForSale(read, { id, saleId, method })) };
}

/** The same for money that repairs have `used`. The rest of it became credit, and may be spent by now. */
async function readHeldOnAccount(
  read: Reader,
  tenantId: string,
  payment: Payment,
  used: readonly CaseShare[],
): Promise<HeldPayment> {
  const { customerId, amount, method } = payment;
  const isCredit = method === 'customer_credit';
  const ofCredit = await readPaidByCredit(read, customerId);
  const paidByCredit = isCredit ? [] : ofCredit;
  const caseIds = [...used, ...paidByCredit].flatMap((share) => ('caseId' in share ? share.caseId : []));
  const refundable = await readRefundables(read, caseIds);
  const isRefunded = used.some((share) => share.amount > (refundable.get(share.caseId) ?? 0));
  // Credit whose own money was taken back is owed already.
  const stillPaid = new Map(
    ofCredit.flatMap((share) => ('caseId' in share ? [[share.caseId, share.amount]] : [])),
  );
  const take = takingFrom(isCredit ? stillPaid : await readRefundables(read, caseIds, method));

  const shares = used.map(take);
  const unused = isCredit ? 0 : amount - sumOf(used, (share) => share.amount);
  const unspent = Math.min(unused, Math.max(0, unused + (await readOtherCredit(read, tenantId, payment))));
  let spent = unused - unspent;
  const owedAgain: (CaseShare | SaleShare)[] = [];
  const oweAgain = (again: CaseShare | SaleShare) => {
    spent -= again.amount;
    if (again.amount > 0) owedAgain.push(again);
  };
  for (const share of paidByCredit.filter((share) => share.amount > 0)) {
    const wanted = { ...share, amount: Math.min(share.amount, spent) };
    oweAgain('caseId' in wanted ? take(wanted) : wanted);
  }
  const handedOut = spent > 0 ? await readHandedOut(read, tenantId, payment) : undefined;
  if (handedOut) {
    // After an earlier reversal, a repair has less than no credit.
    const isOwed = -sumOf(paidByCredit, ({ amount }) => Math.min(0, amount));
    oweAgain({ ...handedOut, amount: Math.min(spent, Math.max(0, handedOut.amount - isOwed)) });
  }
  const held = unspent + sumOf([...shares, ...owedAgain], (share) => share.amount);
  return { amount: held, shares, owedAgain, isRefunded };
}

/** Returns a function that takes amounts out of what repairs still have, by their ids, as far as that goes. */
function takingFrom(refundable: ReadonlyMap<string, number>): (wanted: CaseShare) => CaseShare {
  const left = new Map(refundable);
  return ({ caseId, amount: wanted }) => {
    const has = Math.max(0, left.get(caseId) ?? 0);
    const amount = Math.min(wanted, has);
    left.set(caseId, has - amount);
    return { caseId, amount };
  };
}

/** The total that the customer would owe again if the payment was taken back. */
export function owedAgainBy({ owedAgain }: Pick<HeldPayment, 'owedAgain'>): number {
  return sumOf(owedAgain, ({ amount }) => amount);
}

/** What repairs have used of the payments `p`, latest payments first. */
function readShares(read: Reader, which: Sql): Promise<CaseShare[]> {
  return read.all(
    sql`SELECT a.case_id, sum(a.amount) AS amount FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id
        WHERE ${which} AND ${notDeleted('a')}
        GROUP BY a.case_id HAVING sum(a.amount) <> 0 ORDER BY max(p.received_at) DESC, a.case_id`,
    { caseId: uuid(), amount: money() },
  );
}

/** What a customer paid with their credit: repairs, then counter sales, the latest of each first. */
async function readPaidByCredit(
  read: Reader,
  customerId: string | null,
): Promise<readonly (CaseShare | SaleShare)[]> {
  const repairs = await readShares(read, sql`p.customer_id = ${customerId} AND p.method = 'customer_credit'`);
  const sold = await read.all(
    sql`SELECT sale_id, sum(amount) AS amount FROM ${payments}
        WHERE customer_id = ${customerId} AND sale_id IS NOT NULL AND method = 'customer_credit' AND ${notDeleted()}
        GROUP BY sale_id HAVING sum(amount) > 0 ORDER BY max(received_at) DESC, sale_id`,
    { saleId: uuid(), amount: money() },
  );
  return [...repairs, ...sold];
}

/**
 * The credit that a customer got back by other methods than this payment's, and the repair for which they would owe it: the
 * latest that the payment was for, otherwise their latest.
 */
function readHandedOut(
  read: Reader,
  tenantId: string,
  { id, customerId, method }: Payment,
): Promise<CaseShare | undefined> {
  const wasPaid = sql`EXISTS (SELECT 1 FROM ${paymentAllocations} a WHERE a.payment_id = ${id} AND a.case_id = c.id)`;
  return read.first(
    sql`SELECT c.id AS case_id, (SELECT coalesce(-sum(${creditLeft}), 0) FROM ${payments} p
          WHERE p.customer_id = c.customer_id AND ${liveRowsOf(tenantId, 'p')} AND p.type = 'refund' AND NOT p.is_reversed
            AND p.method IS NOT ${method}) AS amount
        FROM ${cases} c WHERE c.customer_id = ${customerId} AND ${liveRowsOf(tenantId, 'c')}
        ORDER BY ${wasPaid} DESC, c.received_at DESC, c.id LIMIT 1`,
    { caseId: uuid(), amount: money() },
  );
}

/** The customer's credit without this payment. It is negative if they have spent some of this payment. */
async function readOtherCredit(read: Reader, tenantId: string, { id, customerId }: Payment): Promise<number> {
  const others = await read.first(
    sql`SELECT coalesce(sum(${creditLeft}), 0) AS credit FROM ${payments} p
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${customerId} AND p.id <> ${id}`,
    { credit: money() },
  );
  return others!.credit;
}

/**
 * What a sale still has of the payments by this method. This payment counts even if it was just deleted, as the
 * question is what else happened to it.
 */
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
