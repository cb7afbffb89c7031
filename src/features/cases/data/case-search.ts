import type { CaseStatus } from '#core/codes/cases.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { contains } from '#core/db/search.ts';
import { joined, type Sql, sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { phoneSearch } from '#core/phone/search-digits.ts';
import { named, withNumber } from '#features/customers/data/index.ts';
import { firstReference } from './case-summary.ts';

/**
 * A condition on the repairs `c`: the text is part of the reference or of a device's serial number, or it fits the
 * customer's name or phone number. Undefined for an empty text.
 */
export function caseSearch(search: string): Sql | undefined {
  const text = withoutMarks(search).trim();
  if (!text) return undefined;
  const phone = phoneSearch(text);
  const ways = [
    // This subquery needs the index of references alone. Reading the rows of years of repairs would be slow.
    sql`c.rowid IN (SELECT rowid FROM ${cases} WHERE ${contains(sql`reference`, firstReference(text.toUpperCase()))})`,
    sql`c.id IN (SELECT case_id FROM ${caseItems}
          WHERE rowid IN (SELECT rowid FROM ${caseItems} WHERE ${contains(sql`serial_imei`, text)}))`,
    phone &&
      sql`c.customer_id IN (SELECT customer_id FROM ${customerPhones} WHERE deleted_at IS NULL AND ${withNumber(phone)})`,
    normaliseSearchName(text) && sql`c.customer_id IN (SELECT id FROM ${customers} WHERE ${named(text)})`,
  ].filter((way) => way instanceof Object);
  return sql`(${joined(ways, ' OR ')})`;
}

/**
 * A condition on the status of the repairs `c`. The `+` keeps SQLite from using the index of statuses during a search:
 * the search itself leaves fewer rows.
 */
export function statusAmong(statuses: readonly CaseStatus[], search: string): Sql {
  return search ? sql`+c.status IN ${statuses}` : sql`c.status IN ${statuses}`;
}
