/*
 * Collects the data for a sale receipt from the local database. loadSaleReceipt finds the shop's
 * id, lets readSale query the sale, its lines and its payments, and then adds the shop's details
 * and time zone. readSale takes its reader and tenant as arguments, so it also works without a
 * container.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { withoutReversed } from '#core/money/booked-money.ts';
import { currencyOf } from '#core/money/currency.ts';
import { withAccountPayment } from '#core/money/paid-on-account.ts';
import type { Container } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '../document-shop.ts';
import type { SaleReceiptData } from './sale-receipt.ts';

/** The current data of a sale. Undefined if it does not exist, or has no lines to print. */
export async function loadSaleReceipt(
  container: Container,
  saleId: string,
): Promise<SaleReceiptData | undefined> {
  const tenantId = container.read(shopIdProvider);
  // Without a shop id nothing is queried, and the falsy value ends in undefined below. The shop's
  // details are loaded only once the sale is found.
  const sale = tenantId && (await readSale(container.read(appDatabaseProvider), tenantId, saleId));
  if (!sale) return undefined;
  const shop = await container.load(documentShopProvider);
  return { ...sale, shop, zone: container.read(shopZoneProvider) };
}

/**
 * Used twice, for the column names in the SELECT and for decoding the row, so a column added here
 * reaches both.
 */
const fields = {
  ...pick(sales, 'id', 'number', 'soldAt', 'status', 'currency', 'subtotal', 'total', 'note'),
  ...pick(sales, 'discountAmount', 'discountPercentBp'),
};

/**
 * Leaves out the method, because the query picks that from two places and decodes it separately.
 */
const payment = pick(payments, 'id', 'type', 'reference', 'amount', 'reversedPaymentId');

/** Reads what a receipt needs to know about a sale. */
export async function readSale(read: Reader, tenantId: string, saleId: string) {
  // The three queries do not depend on each other and run together, so lines and payments are read
  // even if the sale is missing. A blank name or phone on the sale gives way to the customer's
  // record, and the LEFT JOIN keeps sales without a customer. The ids in ORDER BY settle equal
  // times, so that reprints keep the same order.
  const [sale, lines, paid] = await Promise.all([
    read.first(
      sql`SELECT ${namesOf(fields, 's')}, (SELECT name FROM ${users} WHERE id = s.sold_by) AS seller_name,
            COALESCE(NULLIF(TRIM(s.customer_name), ''), cu.name) AS customer_name,
            COALESCE(NULLIF(TRIM(s.customer_phone), ''), cu.primary_phone) AS customer_phone
          FROM ${sales} s LEFT JOIN ${customers} cu ON cu.id = s.customer_id
          WHERE s.id = ${saleId} AND ${liveRowsOf(tenantId, 's')}`,
      {
        ...fields,
        sellerName: nullable(string()),
        customerName: nullable(string()),
        customerPhone: nullable(string()),
      },
    ),
    read.all(
      sql`SELECT * FROM ${saleLines} WHERE ${liveRowsOf(tenantId)} AND sale_id = ${saleId} ORDER BY created_at, id`,
      pick(saleLines, 'name', 'sku', 'qty', 'unitPrice', 'lineTotal'),
    ),
    read.all(
      sql`SELECT ${namesOf(payment, 'p')}, coalesce(a.method, p.method) AS method FROM ${payments} p ${withAccountPayment}
          WHERE ${liveRowsOf(tenantId, 'p')} AND p.sale_id = ${saleId} ORDER BY p.received_at, p.id`,
      { ...payment, ...pick(payments, 'method') },
    ),
  ]);
  if (!sale) return undefined;
  // The spread comes first, so the keys after it replace the raw values. Trimming again also
  // covers a blank name from the customer's record, which the SQL lets through.
  return {
    ...sale,
    currency: currencyOf(sale.currency),
    isVoided: sale.status === 'voided',
    customerName: sale.customerName?.trim() || undefined,
    customerPhone: sale.customerPhone?.trim() || undefined,
    lines,
    // A sale's payments never leave credit.
    payments: withoutReversed(paid.map((payment) => ({ ...payment, credited: 0 }))),
  };
}
