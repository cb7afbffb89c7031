/*
 * Lists the counter sales of the chosen days, with filters, a search and totals. The viewer and
 * the days form the owner of the list; owner and filter become one SQL condition, which both the
 * rows and the totals use, so the figures cover all sales that match and not just the rows loaded.
 * The conditions refer to sales as `s` and to payments as `p`, so a query that uses them must keep
 * these aliases. The choices offered for sellers and methods come from a separate query that
 * ignores the filter.
 */
import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { type CodeOf, codes } from '#core/data/codes.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { boolean, integer, money, nullable, string } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { hasNumber, isNumber } from '#core/db/number-search.ts';
import { contains } from '#core/db/search.ts';
import { every, joined, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { users } from '#core/db/tables/users.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { text } from '#core/l10n/text.ts';
import { withAccountPayment } from '#core/money/paid-on-account.ts';
import { owedForSale } from '#core/money/unpaid-sales.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import { service } from '#core/providers/index.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { listedDays, type ShopDays } from '#core/shop/listed-days.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { onCredit } from '../../texts.ts';
import { nameOfBuyer, paidForSale, readSales, stillOwed, waysPaid } from './sale-summary.ts';
import { withUnknownCost } from './unknown-cost.ts';

/** The choices of a filter. `onCredit` means that something is still owed. */
export const saleStandings = codes({
  completed: text('Terminées', 'Completed', 'المكتملة'),
  voided: text('Annulées', 'Voided', 'الملغاة'),
  onCredit,
});

/**
 * The fields narrow the list together. An undefined field, an empty set or a blank search sets no
 * condition.
 */
export interface SaleFilter extends ListFilter {
  readonly standing: CodeOf<typeof saleStandings> | undefined;
  /** A member's id. */
  readonly soldBy: string | undefined;
  /** Sales that were paid by any of these methods, at least in part. */
  readonly methods: ReadonlySet<PaymentMethod>;
}

export const everySale: SaleFilter = {
  search: '',
  standing: undefined,
  soldBy: undefined,
  methods: new Set(),
};

/** The days whose sales are listed. */
export const { period: salesPeriodProvider, days: saleDaysProvider } = listedDays('sales', 'today');

/**
 * The days and reach that select the sales, and the right that decides whether their margin is
 * shown.
 */
type Owner = ShopDays & Pick<Viewer, 'seesCosts'>;

const ownerProvider = service(
  'salesOfDaysOwner',
  (ref): Owner | undefined => {
    const viewer = ref.watch(viewerProvider);
    const days = ref.watch(saleDaysProvider);
    // Undefined until both the viewer and the days are known.
    return viewer && days && { ...days, seesCosts: viewer.seesCosts };
  },
  { whileWatched: true },
);

/** The counter sales of some days, newest first. */
export const salesOfDays = filteredList('salesOfDays', {
  owner: ownerProvider,
  unfiltered: everySale,
  where: filteredBy,
  // `viewer` is the owner from above. readSales takes only seesCosts from it, so the limits of
  // shop, branch and days must already be in `where`.
  rows: (read, where, limit, viewer) => readSales(read, viewer, where, limit),
  meant: (search) => isNumber(sql`s.number`, search),
  totals: readSaleTotals,
  totalsAreFigures: true,
});

/**
 * Shared by the list and by the choices of its filter, so that both cover the same sales.
 */
function ofDays(days: ShopDays): Sql {
  return every(rowsInReach(days, 's'), within(days, sql`s.sold_at`));
}

/** A condition on the sales `s`: they are of these days and match the filter. */
export function filteredBy(days: ShopDays, { search, standing, soldBy, methods }: SaleFilter): Sql {
  // `onCredit` is not a stored status but is worked out from what is owed, so it needs a condition
  // of its own. The methods are compared with those that still count after reversals.
  return every(
    ofDays(days),
    standing && (standing === 'onCredit' ? stillOwed : sql`s.status = ${standing}`),
    soldBy !== undefined && sql`s.sold_by = ${soldBy}`,
    methods.size > 0 && sql`EXISTS (SELECT 1 FROM (${waysPaid}) WHERE method IN ${[...methods]})`,
    saleSearch(search),
  );
}

/** Matches the sale's number, the customer's name or their phone number. Undefined for an empty text. */
function saleSearch(search: string): Sql | undefined {
  // The marks go before the trim, so that spaces next to them are removed too and a text of
  // nothing else counts as empty.
  const wanted = withoutMarks(search).trim();
  if (!wanted) return undefined;
  const phone = phoneSearch(wanted);
  // One match is enough. The phone conditions drop out if the text yields no phone search, but the
  // number and the name are always tried, so the list is never empty.
  const ways = [
    hasNumber(sql`s.number`, wanted),
    contains(nameOfBuyer, wanted),
    phone && contains(sql`s.customer_phone`, phone.begins),
    phone && contains(sql`s.customer_phone`, phone.part),
  ];
  return joined(
    ways.filter((way) => way !== undefined),
    ' OR ',
  );
}

/** The totals of the listed sales. Voided ones are only counted; their amounts are left out. */
export type SaleTotals = Awaited<ReturnType<typeof readSaleTotals>>;

/**
 * Sales and payments are summed by separate queries. Joined in one, a sale with three payments
 * would add its total three times.
 */
export async function readSaleTotals(read: Reader, where: Sql, { seesCosts }: Pick<Viewer, 'seesCosts'>) {
  // Without GROUP BY this gives one row even if no sale matches, and coalesce turns the empty sums
  // into 0. lacks_cost is 1 as soon as one completed sale has an unknown cost, which then hides
  // the whole margin.
  const sums = await read.first(
    sql`SELECT count(*) AS count, count(*) FILTER (WHERE s.status = 'voided') AS voided,
          coalesce(sum(s.total) FILTER (WHERE s.status = 'completed'), 0) AS turnover,
          coalesce(sum(s.margin) FILTER (WHERE s.status = 'completed'), 0) AS margin,
          coalesce(sum(${owedForSale}) FILTER (WHERE s.status = 'completed'), 0) AS owed,
          coalesce(max(${withUnknownCost}) FILTER (WHERE s.status = 'completed'), 0) AS lacks_cost
        FROM ${sales} s WHERE ${where}`,
    {
      count: integer(),
      voided: integer(),
      turnover: money(),
      margin: money(),
      owed: money(),
      lacksCost: boolean(),
    },
  );
  // Where a payment has an account payment `a`, the method and session of that one take
  // precedence. GROUP BY 1, 2 means these merged columns, not those of `p`. Pairs that cancel out,
  // such as 700 - 700, are dropped; a negative sum stays, so that a reversal in another session
  // than its payment counts there.
  const paid = await read.all(
    sql`SELECT coalesce(a.method, p.method) AS method, coalesce(a.cash_session_id, p.cash_session_id) AS cash_session_id,
          sum(p.amount) AS amount
        FROM ${sales} s JOIN ${payments} p ON ${paidForSale} ${withAccountPayment}
        WHERE s.status = 'completed' AND ${where}
        GROUP BY 1, 2 HAVING sum(p.amount) <> 0`,
    { ...pick(payments, 'method', 'cashSessionId'), amount: money() },
  );
  const { count, voided, turnover, margin, owed, lacksCost } = sums!;
  const byMethod = groupBy(paid, ({ method }) => method);
  return {
    count,
    voided,
    turnover,
    margin: seesCosts && !lacksCost ? margin : null,
    byMethod: paymentMethods.all.flatMap((method) => {
      // A method has one row per session, so they are added up here: cash of 1000 and 500 gives
      // 1500. A method without rows gets no entry.
      const amounts = byMethod.get(method);
      return amounts ? { method, amount: sumOf(amounts, ({ amount }) => amount) } : [];
    }),
    /** The cash by cash session, so that the screen can tell what is in the open drawer. */
    cash: byMethod.get('cash') ?? [],
    onCredit: Math.max(0, owed),
  };
}

/** The members and methods in the listed days, whatever the filter. */
export const listedSellersAndMethodsProvider = shopQuery(
  'listedSellersAndMethods',
  { sellers: [], methods: [] },
  async (read, _, days) => {
    if (!days) return { sellers: [], methods: [] };
    // The LEFT JOIN keeps sellers without a row in users; their id then stands in for the name.
    const sellers = await read.all(
      sql`SELECT DISTINCT s.sold_by, u.name FROM ${sales} s LEFT JOIN ${users} u ON u.id = s.sold_by
          WHERE ${ofDays(days)} ORDER BY u.name, s.sold_by`,
      { ...pick(sales, 'soldBy'), name: nullable(string()) },
    );
    // The method is merged in the same way as in waysPaid, so that the choices offered are values
    // the filter compares with.
    const methods = await read.all(
      sql`SELECT DISTINCT coalesce(a.method, p.method) AS method
          FROM ${sales} s JOIN ${payments} p ON ${paidForSale} ${withAccountPayment} WHERE ${ofDays(days)}`,
      pick(payments, 'method'),
    );
    // Sales without a seller and payments without a method offer nothing to choose, so they are
    // left out.
    return {
      sellers: sellers.flatMap(({ soldBy, name }) =>
        soldBy === null ? [] : [{ id: soldBy, name: name ?? soldBy }],
      ),
      methods: methods.flatMap(({ method }) => method ?? []),
    };
  },
  { follows: saleDaysProvider },
);
