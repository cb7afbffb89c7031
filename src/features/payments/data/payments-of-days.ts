/*
 * Lists the payments of the chosen days under a filter, and adds up their money. `filteredBy`
 * turns the days and the filter into one SQL condition, which `filteredList` is given together
 * with the functions that read the rows and the totals. The conditions rely on the aliases `p`,
 * `c`, `s` and `cu`, so a query that uses them has to join under these names. A separate query
 * finds the methods and members to choose from, and follows the same days but not the filter.
 */
import { type PaymentMethod, type PaymentType, paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { integer, money, nullable, string } from '#core/db/column.ts';
import { rowsInReach, within } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { hasNumber, isNumber } from '#core/db/number-search.ts';
import { contains } from '#core/db/search.ts';
import { every, joined, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { users } from '#core/db/tables/users.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { listedDays, type ShopDays } from '#core/shop/listed-days.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { listPayments, paymentsAndOwners } from './list-payments.ts';

/**
 * Fields narrow the list together, while the values within one set are alternatives. An empty set,
 * an undefined branch or a blank search narrows nothing.
 */
export interface PaymentFilter extends ListFilter {
  readonly branchId: string | undefined;
  readonly methods: ReadonlySet<PaymentMethod>;
  readonly types: ReadonlySet<PaymentType>;
  /** Ids of members. */
  readonly receivedBy: ReadonlySet<string>;
}

export const everyPayment: PaymentFilter = {
  search: '',
  branchId: undefined,
  methods: new Set(),
  types: new Set(),
  receivedBy: new Set(),
};

/** The days whose payments are listed. */
export const { period: paymentsPeriodProvider, days: listedDaysProvider } = listedDays('payments', 'today');

/**
 * Shared by the filtered list and the query for its choices, so that both cover the same payments.
 */
function ofDays(days: ShopDays): Sql {
  return every(rowsInReach(days, 'p'), within(days, sql`p.received_at`));
}

const numbers = [sql`p.number`, sql`c.reference`, sql`s.number`];

/** A condition on payments with their owners. */
export function filteredBy(days: ShopDays, filter: PaymentFilter): Sql {
  const { branchId, methods, types, receivedBy } = filter;
  // Copied text can carry invisible direction marks, which would keep it from matching. They go
  // before the trim, so that a space next to a mark is removed too.
  const search = withoutMarks(filter.search).trim();
  const isFound = joined(
    [
      ...numbers.map((column) => hasNumber(column, search)),
      contains(sql`cu.name`, search),
      contains(sql`p.reference`, search),
    ],
    ' OR ',
  );
  // A part that is not in use gives `false`, which `every` leaves out. Choosing any method drops
  // payments whose method is null, since SQL's IN never matches null. The brackets keep the ORs of
  // the search from escaping the other conditions.
  return every(
    ofDays(days),
    branchId !== undefined && sql`p.branch_id = ${branchId}`,
    methods.size > 0 && sql`p.method IN ${[...methods]}`,
    types.size > 0 && sql`p.type IN ${[...types]}`,
    receivedBy.size > 0 && sql`p.received_by IN ${[...receivedBy]}`,
    search !== '' && sql`(${isFound})`,
  );
}

/** A condition: the text is the whole number of a payment, or of its repair or sale. */
function isAnyNumber(search: string): Sql | undefined {
  // A column for which `isNumber` gives undefined is skipped. With none left the result is
  // undefined, not an empty condition.
  const exactly = numbers.flatMap((column) => isNumber(column, search) ?? []);
  return exactly.length > 0 ? joined(exactly, ' OR ') : undefined;
}

/** Money that came in and went out. Spent credit does not count again, and a write-off is no money. */
export interface PaymentTotals {
  readonly count: number;
  readonly collected: number;
  readonly refunds: number;
  readonly byMethod: readonly { readonly method: PaymentMethod; readonly amount: number }[];
}

/**
 * The database adds up per method and type, and the rest is worked out from these few sums. The
 * condition may use the aliases of `paymentsAndOwners`.
 */
export async function readPaymentTotals(read: Reader, where: Sql): Promise<PaymentTotals> {
  const sums = await read.all(
    sql`SELECT p.method, p.type, count(*) AS count, sum(p.amount) AS amount
        FROM ${paymentsAndOwners} WHERE ${where} GROUP BY p.method, p.type`,
    { ...pick(payments, 'method', 'type'), count: integer(), amount: money() },
  );
  // A payment without a method stays in, unless it is a write-off. It then counts as collected but
  // appears under no method.
  const moved = sums.filter(({ method, type }) => method !== 'customer_credit' && type !== 'write_off');
  const amountOf = (some: typeof sums) => sumOf(some, ({ amount }) => amount);
  // Going through the full list of methods gives a fixed order, whatever order the groups come in.
  const byMethod = paymentMethods.all.map((method) => ({
    method,
    amount: amountOf(moved.filter((sum) => sum.method === method)),
  }));
  // The count includes spent credit and write-offs, unlike the money. Refunds are negative and
  // already part of `collected`: 8100 taken and 1000 given back make 7100 and -1000. A method
  // whose money cancels out to 0 is not listed.
  return {
    count: sumOf(sums, ({ count }) => count),
    collected: amountOf(moved),
    refunds: amountOf(moved.filter(({ type }) => type === 'refund')),
    byMethod: byMethod.filter(({ amount }) => amount !== 0),
  };
}

export const paymentsOfDays = filteredList('paymentsOfDays', {
  owner: listedDaysProvider,
  unfiltered: everyPayment,
  where: filteredBy,
  rows: listPayments,
  meant: isAnyNumber,
  totals: readPaymentTotals,
  totalsAreFigures: true,
});

/** The methods and members in the listed days, whatever the filter. */
export const listedMethodsAndMembersProvider = shopQuery(
  'listedMethodsAndMembers',
  { methods: [], members: [] },
  async (read, _, days) => {
    if (!days) return { methods: [], members: [] };
    const rows = await read.all(
      sql`SELECT DISTINCT p.method, p.received_by, u.name FROM ${payments} p
            LEFT JOIN ${users} u ON u.id = p.received_by WHERE ${ofDays(days)} ORDER BY u.name`,
      { ...pick(payments, 'method', 'receivedBy'), name: nullable(string()) },
    );
    // A member comes once for each method they took, so the map reduces them to one entry and
    // keeps the order by name.
    const names = new Map(rows.map(({ receivedBy, name }) => [receivedBy, name]));
    // Payments without a member give no choice. A member whose name is not found is shown by id.
    return {
      methods: rows.flatMap(({ method }) => method ?? []),
      members: [...names].flatMap(([id, name]) => (id === null ? [] : [{ id, name: name ?? id }])),
    };
  },
  { follows: listedDaysProvider },
);
