/*
 * Reads payments as list rows, with the names and numbers of their customer, repair, sale and
 * receiver beside them. One SELECT serves all callers: each hands `listPayments` a condition
 * written for the alias `p`, and the queries here start theirs from the live rows of the shop. A
 * repair needs a second source, because a payment that covered several repairs names none of them
 * itself. Its shares are read first, they widen the condition, and they then replace the amounts.
 */
import { shownReferenceIn } from '#core/codes/case-reference.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { cycleAt } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { readPaymentShares } from '#core/money/payment-shares.ts';
import { queryOfCase, shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

const fields = {
  ...pick(
    payments,
    'id',
    'number',
    'customerId',
    'caseId',
    'saleId',
    'branchId',
    'amount',
    'stampDutyAmount',
  ),
  ...pick(payments, 'method', 'type', 'reference', 'note', 'receivedAt', 'receivedBy', 'isReversed'),
  ...pick(payments, 'localDirty'),
};

/**
 * These four come from LEFT JOINs, so a payment without a customer, repair, sale or known receiver
 * keeps its row and has null here.
 */
const shape = {
  ...fields,
  customerName: nullable(string()),
  caseReference: nullable(string()),
  saleNumber: nullable(string()),
  receivedByName: nullable(string()),
};

/** One payment as lists show it. */
export type PaymentListItem = Shaped<typeof shape>;

/** Payments `p` with their repair `c`, their counter sale `s` and their customer `cu`. */
export const paymentsAndOwners = sql`${payments} p LEFT JOIN ${cases} c ON c.id = p.case_id
  LEFT JOIN ${sales} s ON s.id = p.sale_id LEFT JOIN ${customers} cu ON cu.id = p.customer_id`;

/** The payments that meet a condition, newest first. */
export function listPayments(read: Reader, where: Sql, limit = -1): Promise<PaymentListItem[]> {
  // Adds no filter of its own, so `where` must already limit the shop and leave out deleted rows.
  // The id settles the order of payments received at the same moment. The default limit of -1
  // means no limit in SQLite.
  return read.all(
    sql`SELECT ${namesOf(fields, 'p')}, cu.name AS customer_name, ${shownReferenceIn(cycleAt(sql`p.received_at`))} AS case_reference,
          s.number AS sale_number,
          u.name AS received_by_name
        FROM ${paymentsAndOwners} LEFT JOIN ${users} u ON u.id = p.received_by
        WHERE ${where} ORDER BY p.received_at DESC, p.id DESC LIMIT ${limit}`,
    shape,
  );
}

export const casePaymentsProvider = queryOfCase('casePayments', [], listCasePayments);

/** The payments for a repair. If a payment covered several repairs, its amount is the share of this one. */
export async function listCasePayments(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<PaymentListItem[]> {
  const shareOf = await readPaymentShares(read, tenantId, caseId);
  // AND binds before OR, so a share counts only for a payment that names no repair. The outer
  // brackets keep the OR inside when the shop's condition is joined to it.
  const isFor = sql`(p.case_id = ${caseId} OR p.case_id IS NULL AND p.id IN ${[...shareOf.keys()]})`;
  const paid = await listPayments(read, sql`${liveRowsOf(tenantId, 'p')} AND ${isFor}`);
  // A payment of 1000 that names no repair and has a share of 600 here shows 600; one that names
  // this repair keeps its full amount.
  return paid.map((payment) => ({
    ...payment,
    amount: payment.caseId === null ? (shareOf.get(payment.id) ?? 0) : payment.amount,
  }));
}

export const customerPaymentsProvider = shopQueryBy(
  'customerPayments',
  [],
  (read, { tenantId }, id: string) =>
    listPayments(read, sql`${liveRowsOf(tenantId, 'p')} AND p.customer_id = ${id}`),
);
