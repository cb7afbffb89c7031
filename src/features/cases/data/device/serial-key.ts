import { type Sql, sql } from '#core/db/sql.ts';

const separators = [' ', '\t', '\u00a0', '.', '-'];

/**
 * What a device is known again by, however its serial number was typed or scanned. Empty where it has none.
 *
 *     sql`SELECT case_id FROM ${caseItems} WHERE ${serialKey(sql`serial_imei`)} IN ${keys}`
 */
export function serialKey(serial: Sql): Sql {
  return separators.reduce(
    (key, separator) => sql`REPLACE(${key}, ${separator}, '')`,
    sql`UPPER(coalesce(${serial}, ''))`,
  );
}
