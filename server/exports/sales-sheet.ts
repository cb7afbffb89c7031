/*
 * Builds the worksheet of sales for an export from the columns and filters that the request names.
 * The days become time bounds and the other filters a sale filter; together with the member they
 * form the condition for reading the rows, which are then laid out in the wanted columns.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import type { Reader } from '#core/db/database.ts';
import type { ExportColumn } from '#core/export/export-table.ts';
import { type Sheet, type SheetLocale, sheetOf } from '#core/export/sheet.ts';
import { periodBounds } from '#core/time/period.ts';
import type { Zone } from '#core/time/zone.ts';
import {
  filteredBy,
  readSales,
  type SaleFilter,
  type SaleSummary,
  saleColumns,
  saleStandings,
} from '#features/sales/data/index.ts';
import { type Member, may } from '../accounts/member.ts';
import { periodIn } from './period-in.ts';

interface WantedSales {
  readonly columns: readonly unknown[];
  /** The filters of the sales history: `{ filter: { sold_at: { from, to }, status, … }, q }`. */
  readonly filters: JsonObject;
}

const columns: Readonly<Record<string, ExportColumn<SaleSummary>>> = saleColumns;
/**
 * Stands in for the bounds when no days are chosen, so that sales of any date match.
 */
const always = { start: 0, end: Number.MAX_SAFE_INTEGER };

/** The sales that match the filters, newest first. */
export async function salesSheet(
  read: Reader,
  member: Member,
  locale: SheetLocale,
  { columns: names, filters }: WantedSales,
): Promise<Sheet> {
  const filter = optional(filters, 'filter', 'object') ?? {};
  const search = optional(filters, 'q', 'text') ?? '';
  const where = filteredBy({ ...member, ...daysIn(filter, locale.zone) }, { ...filterIn(filter), search });
  const rows = await readSales(read, { seesCosts: may(member, 'parts.view_buy_price') }, where);
  // Columns keep the order asked for, and a name without a column adds nothing instead of failing
  // the export.
  return sheetOf(
    { name: 'ventes', columns: names.flatMap((name) => columns[String(name)] ?? []) },
    rows,
    locale,
  );
}

function daysIn(filter: JsonObject, zone: Zone) {
  // Once `sold_at` is given it needs both `from` and `to`, but may span any number of days.
  const days = optional(filter, 'sold_at', 'object');
  return days ? periodBounds(periodIn(days, zone)) : always;
}

function filterIn(filter: JsonObject): Omit<SaleFilter, 'search'> {
  const [status, soldBy, method] = ['status', 'sold_by', 'method'].map((name) =>
    optional(filter, name, 'text'),
  );
  // `on_credit` wins over `status` when both are sent. An unknown method leaves the set empty.
  return {
    standing: filter.on_credit === true ? 'onCredit' : saleStandings.read(status),
    soldBy,
    methods: new Set(paymentMethods.has(method) ? [method] : []),
  };
}
