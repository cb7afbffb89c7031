/*
 * Gathers what the receipt of a payment on account prints. The shop id comes first, then the
 * payment row, since what follows is only worth reading once that row is found. The allocations,
 * the credit and the shop's details are then loaded together and merged with the row. A missing
 * shop id or payment ends the work early with undefined.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { money, nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import { currencyOf } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import type { CustomerPaymentReceiptData } from '#documents/payments/customer-payment-receipt.ts';
import { readCustomerCredit } from './customer-credit.ts';

/**
 * Serves both as the column list of the SELECT and as the shape of its result, so a field added
 * here reaches both.
 */
const fields = {
  ...pick(payments, 'number', 'customerId', 'receivedAt', 'amount', 'stampDutyAmount', 'currency'),
  ...pick(payments, 'method', 'reference', 'note'),
};

/**
 * A payment on a customer's account, for `buildCustomerPaymentReceiptDocument`. Nothing for one that belongs to a repair or
 * a sale: those have receipts of their own.
 */
export async function loadCustomerPaymentReceipt(
  container: Container,
  paymentId: string,
): Promise<CustomerPaymentReceiptData | undefined> {
  const tenantId = container.read(shopIdProvider);
  if (!tenantId) return undefined;
  const read = container.read(appDatabaseProvider);
  // The test for no repair and no sale is part of the query, so a payment of the wrong kind and an
  // unknown id give the same empty result. The LEFT JOIN keeps a payment whose customer is not
  // found.
  const payment = await read.first(
    sql`SELECT ${namesOf(fields, 'p')}, cu.name AS customer_name, cu.primary_phone AS customer_phone,
          (SELECT name FROM ${users} WHERE id = p.received_by) AS received_by_name
        FROM ${payments} p LEFT JOIN ${customers} cu ON cu.id = p.customer_id
        WHERE p.id = ${paymentId} AND ${liveRowsOf(tenantId, 'p')} AND p.case_id IS NULL AND p.sale_id IS NULL`,
    {
      ...fields,
      customerName: nullable(string()),
      customerPhone: nullable(string()),
      receivedByName: nullable(string()),
    },
  );
  if (!payment) return undefined;
  // The label falls back to the repair's id when its reference cannot be found, so it is never
  // null. Allocations are not added up: two rows for one repair make two lines, in the order they
  // were created.
  const [allocations, customerCredit, shop] = await Promise.all([
    read.all(
      sql`SELECT COALESCE(c.reference, a.case_id) AS label, a.amount FROM ${paymentAllocations} a
          LEFT JOIN ${cases} c ON c.id = a.case_id WHERE a.payment_id = ${paymentId} AND ${notDeleted('a')}
          ORDER BY a.created_at, a.id`,
      { label: string(), amount: money() },
    ),
    payment.customerId ? readCustomerCredit(read, tenantId, payment.customerId) : 0,
    container.load(documentShopProvider),
  ]);
  const zone = container.read(shopZoneProvider);
  // `currency` must come after the spread, or the column's raw value would replace the converted
  // one.
  return { ...payment, currency: currencyOf(payment.currency), shop, zone, allocations, customerCredit };
}
