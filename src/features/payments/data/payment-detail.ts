/*
 * Builds the full picture of one payment. It starts from the same row that lists show, then uses
 * that row to decide what else to read: settled sales for a payment on account, the balance for
 * one that names a repair. Those reads run together, and the check for a finished cash count comes
 * last because it needs columns that one of them brings. `listAllocations` also stands alone, for
 * callers that want the state at an earlier time.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { allocatedBy } from '#core/money/payment-shares.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { type CaseBalance, readCaseBalance } from './case-balance.ts';
import { type HeldPayment, readHeldPayment } from './held-payment.ts';
import { isCounted } from './is-counted.ts';
import { listPayments, type PaymentListItem } from './list-payments.ts';
import { listSettledSales, type SettledSale } from './list-settled-sales.ts';

/** One payment with all that happened to it. */
export interface PaymentDetail extends PaymentListItem {
  /**
   * One line for each repair with its net amount. A repair that gave back all it had used is
   * absent.
   */
  readonly allocations: readonly PaymentAllocationLine[];
  /**
   * Empty for a payment that names a repair or a sale.
   */
  readonly settledSales: readonly SettledSale[];
  readonly createdAt: number;
  readonly reason: string | null;
  /** The number of the payment that this one reverses. */
  readonly reversedNumber: string | null;
  /** The payment that reverses this one. */
  readonly reversal:
    | { readonly id: string; readonly number: string; readonly receivedAt: number }
    | undefined;
  /** The cash count that includes this payment is finished. */
  readonly isSessionClosed: boolean;
  readonly gateway: string | null;
  readonly gatewayStatus: string | null;
  /**
   * Undefined when the payment itself names no repair, even if its allocations do.
   */
  readonly caseBalance: CaseBalance | undefined;
  readonly held: HeldPayment;
}

/** The amount of a payment that a repair has used. */
interface PaymentAllocationLine {
  readonly caseId: string;
  readonly caseReference: string | null;
  readonly amount: number;
}

export const paymentDetailProvider = shopQueryBy('paymentDetail', undefined, readPaymentDetail);

export async function readPaymentDetail(
  read: Reader,
  { tenantId }: OfShop,
  id: string,
): Promise<PaymentDetail | undefined> {
  // Read by id rather than through a repair, so `amount` is the whole payment and not a share.
  const [payment] = await listPayments(read, sql`${liveRowsOf(tenantId, 'p')} AND p.id = ${id}`);
  if (!payment) return undefined;
  const fields = pick(payments, 'createdAt', 'reason', 'gateway', 'gatewayStatus');
  // Needed only to find the cash session; they are taken out again before the result is returned.
  const places = pick(payments, 'originDeviceId', 'cashSessionId');
  const [more, allocations, settledSales, reversal, caseBalance, held] = await Promise.all([
    read.first(
      sql`SELECT ${namesOf({ ...fields, ...places }, 'p')}, r.number AS reversed_number
          FROM ${payments} p LEFT JOIN ${payments} r ON r.id = p.reversed_payment_id WHERE p.id = ${id}`,
      { ...fields, ...places, reversedNumber: nullable(string()) },
    ),
    listAllocations(read, id),
    payment.caseId === null && payment.saleId === null ? listSettledSales(read, { tenantId }, payment) : [],
    read.first(
      sql`SELECT * FROM ${payments} WHERE reversed_payment_id = ${id} AND tenant_id = ${tenantId} AND ${notDeleted()}`,
      pick(payments, 'id', 'number', 'receivedAt'),
    ),
    payment.caseId === null ? undefined : readCaseBalance(read, { tenantId }, payment.caseId),
    readHeldPayment(read, tenantId, payment),
  ]);
  // The row was found by an earlier, separate read, so it can be gone by this one.
  if (!more) return undefined;
  const { originDeviceId, cashSessionId, ...others } = more;
  // `isCounted` also needs the shop's id, which the list row does not carry, so it is added for
  // this call only.
  return {
    ...payment,
    ...others,
    allocations,
    settledSales,
    reversal,
    caseBalance,
    held,
    isSessionClosed: await isCounted(read, { ...payment, tenantId, originDeviceId, cashSessionId }),
  };
}

/** What repairs have used of a payment; with a time, what they had used of it then. */
export function listAllocations(
  read: Reader,
  paymentId: string,
  at = Number.MAX_SAFE_INTEGER,
): Promise<PaymentAllocationLine[]> {
  // Rows of 1000 and -400 for one repair give 600; rows of 1000 and -1000 give 0, and HAVING drops
  // that repair. The default time is the largest safe integer, so it shuts out no real timestamp.
  return read.all(
    // Money that a repair gave back is a second, negative row, so the rows are added up.
    sql`SELECT a.case_id, ${shownReferenceIn(cycleAt(sql`p.received_at`))} AS case_reference, sum(a.amount) AS amount
        FROM ${paymentAllocations} a JOIN ${payments} p ON p.id = a.payment_id LEFT JOIN ${cases} c ON c.id = a.case_id
        WHERE a.payment_id = ${paymentId} AND ${notDeleted('a')} AND ${allocatedBy(at)}
        GROUP BY a.case_id HAVING sum(a.amount) <> 0 ORDER BY c.reference`,
    { ...pick(paymentAllocations, 'caseId', 'amount'), caseReference: nullable(string()) },
  );
}
