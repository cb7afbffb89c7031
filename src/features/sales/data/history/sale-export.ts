import { paymentMethods } from '#core/codes/payments.ts';
import { saleStatuses } from '#core/codes/sales.ts';
import type { ExportColumn, ExportTable } from '#core/export/export-table.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import type { Period } from '#core/time/period.ts';
import * as texts from '../../texts.ts';
import type { SaleSummary } from './sale-summary.ts';
import type { SaleFilter } from './sales-of-days.ts';

/** The columns of an exported sale, under the names that the server uses. */
export const saleColumns = {
  number: { title: texts.saleNumber, value: (sale) => sale.number },
  sold_at: { title: texts.time, type: 'datetime', value: (sale) => sale.soldAt },
  customer: { title: words.customer, value: (sale, t) => sale.customerName ?? t(texts.walkIn) },
  items: { title: texts.items, value: (sale) => sale.items },
  methods: { title: texts.payment, value: waysOfPaying },
  seller: { title: texts.seller, value: (sale) => sale.soldByName },
  total: { title: texts.total, type: 'money', value: (sale) => sale.total },
  paid_total: { title: words.paid, type: 'money', value: (sale) => sale.paid },
  status: { title: words.status, value: (sale, t) => t(saleStatuses.labels[sale.status]) },
} satisfies Readonly<Record<string, ExportColumn<SaleSummary>>>;

/** How a sale was paid, and whether some of it is still owed: « Espèces, À crédit ». */
export function waysOfPaying(sale: SaleSummary, t: Translate): string {
  const ways: Text[] = sale.methods.map((method) => paymentMethods.labels[method]);
  if (sale.owed > 0) ways.push(texts.onCredit);
  return ways.map((way) => t(way)).join(', ');
}

export function saleExport(period: Period, filter: SaleFilter): ExportTable<SaleSummary> {
  return {
    name: 'ventes',
    columns: Object.values(saleColumns),
    server: { resource: 'sales', columns: Object.keys(saleColumns), filters: filtersFor(period, filter) },
  };
}

/** The server can filter by a single method. With several, the file is made on this device. */
function filtersFor({ from, to }: Period, { search, standing, soldBy, methods }: SaleFilter) {
  if (methods.size > 1) return undefined;
  const [method] = methods;
  const text = search.trim();
  return {
    filter: {
      sold_at: { from, to },
      ...(standing === 'onCredit' ? { on_credit: true } : standing && { status: standing }),
      ...(soldBy !== undefined && { sold_by: soldBy }),
      ...(method && { method }),
    },
    ...(text && { q: text }),
  };
}
