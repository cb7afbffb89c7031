import type { QuoteStatus } from '#core/codes/sales.ts';
import { integer, money, nullable, string, uuid } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { hasNumber, isNumber } from '#core/db/number-search.ts';
import { contains } from '#core/db/search.ts';
import { every, joined, type Sql, sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { users } from '#core/db/tables/users.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import { service } from '#core/providers/index.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { addDays, type Day } from '#core/time/day.ts';
import { todayProvider } from '#core/time/now.ts';
import { type Period, periodBounds, refreshPeriod } from '#core/time/period.ts';
import { SOON_DAYS } from '../expiry.ts';
import { quoteActions } from '../quote-actions.ts';
import { readQuotes, shownName, shownPhone } from '../read/quote-summary.ts';

export interface QuoteListFilter extends ListFilter {
  readonly status: QuoteStatus | undefined;
  readonly customer: { readonly id: string; readonly name: string } | undefined;
  /** The days on which the quotes were issued. */
  readonly period: Period | undefined;
  /** A member's id. */
  readonly createdBy: string | undefined;
  readonly expiringSoon: boolean;
}

export const everyQuote: QuoteListFilter = {
  search: '',
  status: undefined,
  customer: undefined,
  period: undefined,
  createdBy: undefined,
  expiringSoon: false,
};

interface Owner extends Viewer {
  readonly today: Day;
}

const ownerProvider = service(
  'quoteListOwner',
  (ref): Owner | undefined => {
    const viewer = ref.watch(viewerProvider);
    return viewer && { ...viewer, today: ref.watch(todayProvider) };
  },
  { whileWatched: true },
);

/** The quotes, newest first, with their total and the share that was accepted. */
export const quoteList = filteredList('quoteList', {
  owner: ownerProvider,
  unfiltered: everyQuote,
  where: filteredBy,
  rows: (read, where, limit, viewer) =>
    readQuotes(
      read,
      viewer,
      sql`SELECT q.id FROM ${withCustomers} WHERE ${where} ORDER BY q.issued_at DESC, q.id DESC LIMIT ${limit}`,
    ),
  meant: (search) => isNumber(sql`q.number`, search),
  totals: readQuoteTotals,
  totalsAreFigures: true,
  keepsFilter: true,
});

const withCustomers = sql`${quotes} q LEFT JOIN ${customers} cu ON cu.id = q.customer_id`;

/** A condition on the quotes `q` with their customers `cu`: they match the filter. */
export function filteredBy(viewer: Owner, filter: QuoteListFilter, now: number): Sql {
  const { status, customer, period, createdBy, expiringSoon } = filter;
  const { today } = viewer;
  return every(
    rowsInReach(viewer, 'q'),
    status && sql`q.status = ${status}`,
    customer && sql`q.customer_id = ${customer.id}`,
    createdBy && sql`q.created_by = ${createdBy}`,
    period && within(periodBounds(refreshPeriod(period, now)), sql`q.issued_at`),
    expiringSoon &&
      sql`q.status IN ${quoteActions.edit} AND q.valid_until BETWEEN ${today} AND ${addDays(today, SOON_DAYS)}`,
    quoteSearch(filter.search),
  );
}

/** Matches the quote's number, the customer's name or phone number, or a device. Undefined for an empty text. */
function quoteSearch(search: string): Sql | undefined {
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  const phone = phoneSearch(text);
  const ways = [
    hasNumber(sql`q.number`, text),
    contains(shownName, text),
    phone && contains(shownPhone, phone.begins),
    phone && contains(shownPhone, phone.part),
    sql`EXISTS (SELECT 1 FROM ${quoteItems} i WHERE i.quote_id = q.id AND i.deleted_at IS NULL
          AND ${contains(sql`coalesce(i.brand, '') || ' ' || coalesce(i.model, '')`, text)})`,
  ];
  return joined(
    ways.filter((way) => way !== undefined),
    ' OR ',
  );
}

/** The totals of the listed quotes. Rates are in basis points. */
export async function readQuoteTotals(read: Reader, where: Sql) {
  const found = await read.first(
    sql`SELECT count(*) AS count,
          coalesce(sum(q.total) FILTER (WHERE q.status != 'cancelled'), 0) AS amount,
          count(*) FILTER (WHERE q.status IN ('accepted', 'converted')) AS accepted,
          count(*) FILTER (WHERE q.status IN ('refused', 'expired')) AS lost,
          count(*) FILTER (WHERE q.status = 'converted' OR (q.status = 'accepted'
            AND coalesce(q.converted_case_id, q.converted_sale_id) IS NOT NULL)) AS converted
        FROM ${withCustomers} WHERE ${where}`,
    { count: integer(), amount: money(), accepted: integer(), lost: integer(), converted: integer() },
  );
  const { count, amount, accepted, lost, converted } = found!;
  return {
    count,
    amount,
    /** The share of accepted quotes among those that were accepted, refused or left to expire. */
    acceptanceRate: rateOf(accepted, accepted + lost),
    /** The share of accepted quotes that became a repair or a sale. */
    conversionRate: rateOf(converted, accepted),
  };
}

function rateOf(part: number, whole: number): number {
  return whole === 0 ? 0 : Math.trunc((part * 10_000) / whole);
}

/** The members who have written quotes. A name is null if the member has none. */
export const quoteCreatorsProvider = shopQuery('quoteCreators', [], (read, viewer) =>
  read.all(
    sql`SELECT DISTINCT q.created_by AS id, u.name FROM ${quotes} q LEFT JOIN ${users} u ON u.id = q.created_by
        WHERE ${rowsInReach(viewer, 'q')} AND q.created_by IS NOT NULL
        ORDER BY u.name, q.created_by`,
    { id: uuid(), name: nullable(string()) },
  ),
);
