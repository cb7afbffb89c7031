import type { CaseStatus } from '#core/codes/cases.ts';
import { hasNumber, isNumber } from '#core/db/number-search.ts';
import { contains } from '#core/db/search.ts';
import { joined, type Sql, sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import { named, withNumber } from '#features/customers/data/index.ts';

/**
 * A condition on the repairs `c`: the text is part of the reference or of a device's serial number, or it fits the
 * customer's name or phone number. A repair from another program is also found by its number there, and a handed over one by
 * that of its invoice. Undefined for an empty text.
 */
export function caseSearch(search: string): Sql | undefined {
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  const phone = phoneSearch(text);
  const invoice = isNumber(sql`invoice_number`, text);
  const ways = [
    // These subqueries need an index alone. Reading the rows of years of repairs would be slow.
    sql`c.rowid IN (SELECT rowid FROM ${cases} WHERE ${hasNumber(sql`reference`, text)})`,
    sql`c.rowid IN (SELECT rowid FROM ${cases} WHERE legacy_reference IS NOT NULL AND ${contains(sql`legacy_reference`, text)})`,
    invoice && sql`c.rowid IN (SELECT rowid FROM ${cases} WHERE invoice_number IS NOT NULL AND ${invoice})`,
    sql`c.id IN (SELECT case_id FROM ${caseItems}
          WHERE rowid IN (SELECT rowid FROM ${caseItems} WHERE ${contains(sql`serial_imei`, text)}))`,
    phone &&
      sql`c.customer_id IN (SELECT customer_id FROM ${customerPhones} WHERE deleted_at IS NULL AND ${withNumber(phone)})`,
    sql`c.customer_id IN (SELECT id FROM ${customers} WHERE ${named(text)})`,
  ].filter((way) => way instanceof Object);
  return sql`(${joined(ways, ' OR ')})`;
}

/** A condition on the repairs `c`: the text is the whole number of the repair, here or in the program that it came from. */
export function meantCase(search: string): Sql | undefined {
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  const reference = isNumber(sql`reference`, text) ?? sql`0`;
  return sql`c.rowid IN (SELECT rowid FROM ${cases} WHERE ${reference}
    UNION SELECT rowid FROM ${cases} WHERE legacy_reference = ${text})`;
}

/**
 * A condition on the status of the repairs `c`. The `+` keeps SQLite from using the index of statuses during a search:
 * the search itself leaves fewer rows.
 */
export function statusAmong(statuses: readonly CaseStatus[], search: string): Sql {
  return search ? sql`+c.status IN ${statuses}` : sql`c.status IN ${statuses}`;
}
