import { normaliseSearchName } from '#core/data/search-name.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { hasWords } from '#core/db/search.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';

/**
 * A condition: the customer matches a text, which is taken as a phone number if it looks like one, otherwise as a
 * name. Undefined for an empty text.
 */
export function customerSearch(tenantId: string, search: string): Sql | undefined {
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  const phone = phoneSearch(text);
  if (!phone) return named(text.replaceAll(/[%_]/g, ''));
  const { begins, ends } = phone;
  // Fewer than four digits would match the end of far too many numbers.
  const number = withNumber({ begins, ends: ends.length < 4 ? undefined : ends });
  return sql`id IN (SELECT customer_id FROM ${customerPhones} WHERE ${liveRowsOf(tenantId)} AND ${number})`;
}

/** A condition on `customers`: each typed word begins a word of the name. */
export function named(name: string): Sql {
  return hasWords(sql`search_name`, normaliseSearchName(name));
}

/** A condition on `customer_phones`. `phoneSearch` makes its arguments. */
export function withNumber({ begins, ends }: { begins: string; ends: string | undefined }): Sql {
  const beginning = sql`phone_digits LIKE ${`${begins}%`}`;
  return ends === undefined ? beginning : sql`(${beginning} OR national_digits LIKE ${`%${ends}`})`;
}
