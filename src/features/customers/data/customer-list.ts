import { readTexts } from '#core/data/json.ts';
import { integer, money, nullable, string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import { type OfShop, viewerProvider } from '#core/shop/viewer.ts';
import { customerSearch } from './customer-search.ts';

export interface CustomerListFilter extends ListFilter {
  readonly withDebt: boolean;
  readonly activeCase: boolean;
  readonly vip: boolean;
  readonly blacklisted: boolean;
  readonly tag: string | undefined;
  readonly wilaya: string | undefined;
}

export const everyCustomer: CustomerListFilter = {
  search: '',
  withDebt: false,
  activeCase: false,
  vip: false,
  blacklisted: false,
  tag: undefined,
  wilaya: undefined,
};

/** Their balance does not tell, as a deposit for another repair can hide a debt in it. */
const owesMoney = sql`debt_total > 0`;

/** Some people type `09` for Blida, others `9`. */
export const wilayaNumber = sql`ltrim(wilaya, '0')`;

/** A condition on customers: they match the filter. */
export function filteredBy({ tenantId }: OfShop, filter: CustomerListFilter): Sql {
  const { tag, wilaya } = filter;
  return every(
    liveRowsOf(tenantId),
    customerSearch(tenantId, filter.search),
    filter.withDebt && owesMoney,
    filter.activeCase && sql`open_cases_count > 0`,
    filter.vip && sql`is_vip`,
    filter.blacklisted && sql`is_blacklisted`,
    tag !== undefined &&
      sql`${tag} IN (SELECT value FROM json_each(CASE WHEN json_valid(tags) THEN tags ELSE '[]' END))`,
    wilaya !== undefined && sql`${wilayaNumber} = ${wilaya}`,
  );
}

const fields = {
  ...pick(customers, 'id', 'name', 'type', 'companyName', 'tags', 'lastVisitAt', 'anonymizedAt'),
  ...pick(customers, 'isVip', 'isBlacklisted', 'paysLate', 'openCasesCount', 'casesCount', 'debtTotal'),
};

const shape = {
  ...fields,
  /** Another of theirs if somebody else has answered on the main one. */
  primaryPhone: nullable(string()),
  totalPaid: money(),
  balance: money(),
};

/** One customer as lists and searches show them. A positive balance is a debt. */
export type CustomerSummary = Awaited<ReturnType<typeof listCustomers>>[number];

/** Those who came last are first. */
export const byLastVisit = sql`last_visit_at DESC, search_name`;

export function listCustomers(read: Reader, where: Sql, limit: number) {
  // Only the ids are sorted at first: sorting whole rows takes twice as long.
  const ids = sql`SELECT id FROM ${customers} WHERE ${where} ORDER BY ${byLastVisit} LIMIT ${limit}`;
  return readCustomers(read, ids);
}

export async function readCustomers(read: Reader, ids: Sql) {
  const rows = await read.all(
    sql`SELECT ${namesOf(fields, 'cu')}, ${numberToCall} AS primary_phone, total_paid_cache AS total_paid, balance_cache AS balance
        FROM ${customers} cu WHERE id IN (${ids}) ORDER BY ${byLastVisit}`,
    shape,
  );
  return rows.map((row) => ({ ...row, tags: readTexts(row.tags) }));
}

/** How many customers there are, and how many of them owe something. */
export async function countCustomers(read: Reader, where: Sql) {
  const counts = await read.first(
    sql`SELECT count(*) AS count, count(*) FILTER (WHERE ${owesMoney}) AS with_debt
        FROM ${customers} WHERE ${where}`,
    { count: integer(), withDebt: integer() },
  );
  return counts ?? { count: 0, withDebt: 0 };
}

export const customerList = filteredList('customerList', {
  owner: viewerProvider,
  unfiltered: everyCustomer,
  where: filteredBy,
  rows: listCustomers,
  totals: countCustomers,
});
