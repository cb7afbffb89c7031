import { paymentMethods } from '#core/codes/payments.ts';
import { saleStatuses } from '#core/codes/sales.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { code, money, nullable, string, timestamp } from '#core/db/column.ts';
import { inBranchesOf, liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { contains } from '#core/db/search.ts';
import { every, joined, type Sql, sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import type { ExportColumn } from '#core/export/export-table.ts';
import { type Sheet, type SheetLocale, sheetOf } from '#core/export/sheet.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { periodBounds } from '#core/time/period.ts';
import type { Member } from '../accounts/member.ts';
import { periodIn } from './period-in.ts';

const sale = {
  number: string(),
  soldAt: timestamp(),
  customerName: nullable(string()),
  items: nullable(string()),
  /** Codes, joined by commas. */
  methods: nullable(string()),
  seller: nullable(string()),
  total: money(),
  paidTotal: money(),
  status: code(saleStatuses),
};

const walkIn = text('Client de passage', 'Walk-in customer', 'زبون عابر');

/** By the names under which the app asks for them. */
const columns: Readonly<Record<string, ExportColumn<Shaped<typeof sale>>>> = {
  number: { title: text('N° vente', 'Sale no.', 'رقم البيع'), value: ({ number }) => number },
  sold_at: { title: text('Heure', 'Time', 'الوقت'), type: 'datetime', value: ({ soldAt }) => soldAt },
  customer: {
    title: words.customer,
    value: ({ customerName }, t) => customerName ?? t(walkIn),
  },
  items: { title: text('Articles', 'Items', 'المنتجات'), value: ({ items }) => items },
  methods: {
    title: text('Paiement', 'Payment', 'الدفع'),
    value: ({ methods }, t) =>
      paymentMethods.all
        .filter((method) => methods?.split(',').includes(method))
        .map((method) => t(paymentMethods.labels[method]))
        .join(', '),
  },
  seller: { title: text('Vendeur', 'Seller', 'البائع'), value: ({ seller }) => seller },
  total: { title: text('Total', 'Total', 'المجموع'), type: 'money', value: ({ total }) => total },
  paid_total: { title: words.paid, type: 'money', value: ({ paidTotal }) => paidTotal },
  status: {
    title: words.status,
    value: ({ status }, t) => t(saleStatuses.labels[status]),
  },
};

interface WantedSales {
  readonly columns: readonly unknown[];
  /** As the sales history has them: `{ filter: { sold_at: { from, to }, status, … }, q }`. */
  readonly filters: JsonObject;
}

/** The sales that pass the filters, newest first. */
export async function salesSheet(
  read: Reader,
  member: Member,
  locale: SheetLocale,
  wanted: WantedSales,
): Promise<Sheet> {
  const rows = await read.all(
    sql`SELECT s.number, s.sold_at, s.customer_name, s.total, s.status, seller.name AS seller, ${paid} AS paid_total,
          (SELECT group_concat(DISTINCT p.method) FROM ${payments} p WHERE ${ofSale}) AS methods,
          (SELECT group_concat(l.name || CASE WHEN l.qty > 1 THEN ' ×' || l.qty ELSE '' END, ', ')
            FROM ${saleLines} l WHERE l.sale_id = s.id AND ${notDeleted('l')}) AS items
        FROM ${sales} s LEFT JOIN ${users} seller ON seller.id = s.sold_by
        WHERE ${every(liveRowsOf(member.tenantId, 's'), inBranchesOf(member, 's'), passes(wanted.filters, locale))}
        ORDER BY s.sold_at DESC, s.id DESC`,
    sale,
  );
  const chosen = wanted.columns.flatMap((name) => columns[String(name)] ?? []);
  return sheetOf({ name: 'ventes', columns: chosen }, rows, locale);
}

/** Payments that a void takes back still count: they were taken at the sale. */
const ofSale = sql`p.sale_id = s.id AND ${notDeleted('p')} AND p.type <> 'reversal'`;
const paid = sql`(SELECT coalesce(sum(p.amount), 0) FROM ${payments} p WHERE ${ofSale})`;

function passes(filters: JsonObject, { zone }: SheetLocale): Sql {
  const filter = optional(filters, 'filter', 'object') ?? {};
  const days = optional(filter, 'sold_at', 'object');
  const period = days && periodBounds(periodIn(days, zone));
  const [status, seller, method] = ['status', 'sold_by', 'method'].map((name) =>
    optional(filter, name, 'text'),
  );
  const search = optional(filters, 'q', 'text')?.trim();
  const searched = [sql`s.number`, sql`s.customer_name`, sql`s.customer_phone`];
  return every(
    period && sql`s.sold_at >= ${period.start} AND s.sold_at < ${period.end}`,
    status && sql`s.status = ${status}`,
    seller && sql`s.sold_by = ${seller}`,
    method && sql`EXISTS (SELECT 1 FROM ${payments} p WHERE ${ofSale} AND p.method = ${method})`,
    filter.on_credit === true && sql`s.status <> 'voided' AND s.total > ${paid}`,
    search &&
      joined(
        searched.map((column) => contains(column, search)),
        ' OR ',
      ),
  );
}
