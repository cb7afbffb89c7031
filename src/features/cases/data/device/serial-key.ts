import { type Sql, sql } from '#core/db/sql.ts';

const separators = [' ', '\t', '\u00a0', '.', '-'];

/**
 * The serial number in a form that can be compared, whether it was typed with blanks or scanned. Empty if a device has
 * none.
 *
 *     sql`SELECT case_id FROM ${caseItems} WHERE ${serialKey(sql`serial_imei`)} IN ${keys}`
 */
export function serialKey(serial: Sql): Sql {
  return separators.reduce(
    (key, separator) => sql`REPLACE(${key}, ${separator}, '')`,
    sql`UPPER(coalesce(${serial}, ''))`,
  );
}

/** A condition: the column holds this serial number. Devices without one, for which some people type "-", are not the same. */
export function hasSerial(column: Sql, serial: string): Sql {
  const key = serialKey(sql`${serial}`);
  return sql`(${key} <> '' AND ${serialKey(column)} = ${key})`;
}
