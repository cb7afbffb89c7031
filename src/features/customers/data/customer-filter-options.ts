/*
 * Reads from the customers of a shop which tags and wilayas occur, as choices for the filter of
 * the customer list. Each provider wraps one query that is limited to the live rows of the tenant.
 */
import { readTexts } from '#core/data/json.ts';
import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { wilayaNumber } from './customer-list.ts';

/** All tags that customers have, in alphabetical order. */
export const customerTagOptionsProvider = shopQuery('customerTagOptions', [], listCustomerTags);

/**
 * The function stands further down, which works because function declarations are hoisted. An
 * arrow function in a const would not exist yet at this point.
 */
export const customerWilayaOptionsProvider = shopQuery('customerWilayaOptions', [], listCustomerWilayas);

async function listCustomerTags(read: Reader, { tenantId }: OfShop): Promise<string[]> {
  // DISTINCT compares whole lists, not single tags: ["a","b"] and ["b"] stay two rows that both
  // hold “b”.
  const tagged = await read.all(
    sql`SELECT DISTINCT tags FROM ${customers} WHERE ${liveRowsOf(tenantId)} AND tags <> '[]'`,
    pick(customers, 'tags'),
  );
  const tags = tagged.flatMap((row) => readTexts(row.tags)).filter((tag) => tag.trim());
  // The Set removes the tags that several lists share, which the query could not do.
  return [...new Set(tags)].sort();
}

/**
 * Leading zeros are dropped, so “09” and “9” become one choice, “9”. The list filter compares with
 * the same expression and therefore finds both spellings. Customers whose wilaya is empty or null
 * are left out.
 */
export async function listCustomerWilayas(read: Reader, { tenantId }: OfShop): Promise<string[]> {
  const rows = await read.all(
    sql`SELECT DISTINCT ${wilayaNumber} AS wilaya FROM ${customers}
        WHERE ${liveRowsOf(tenantId)} AND wilaya <> '' ORDER BY 1`,
    { wilaya: string() },
  );
  return rows.map(({ wilaya }) => wilaya);
}
