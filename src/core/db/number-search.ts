import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { contains } from './search.ts';
import { type Sql, sql } from './sql.ts';

/**
 * `MNT-000041` as people type it (`41`, `mnt 41`), and as it is printed: `MNT-000041-R1` on the papers of a repair that came
 * back, `MNT-000041-2` on its second device. A number given offline also holds the device's code: `MNT-A3-000041`.
 */
const typedNumber =
  /^(?:([A-Z]{2,6})[\s-]*)?((?:[A-Z0-9]{2,3}[\s-]+){0,2}?)(?:0*(\d{1,5})(?:[\s-]*R\d+)?|(\d{6,})(?:[\s-]*R\d+)?(?:[\s-]+\d{1,2})?)$/;

const DIGITS = 6;

/** A pattern for the number that somebody means. Undefined if the text is none. */
function meantNumber(search: string): string | undefined {
  const text = toLatinDigits(withoutMarks(search)).trim().toUpperCase();
  const found = typedNumber.exec(text.replace(/^(N[°º]|№|#)\s*/, '').replace(/[–‑_/]/g, '-'));
  if (!found) return undefined;
  const [, prefix = '', device = '', short, whole] = found;
  return `${prefix}*-${device.replace(/[\s-]+/g, '-')}${(whole ?? short)!.padStart(DIGITS, '0')}`;
}

/**
 * Whether a column holds the number of a document that somebody typed or scanned, in full or in part.
 *
 *     sql`SELECT * FROM ${sales} WHERE ${hasNumber(sql`number`, search)}`
 */
export function hasNumber(column: Sql, search: string): Sql {
  const written = contains(column, search.replace(/-R\d+(-\d{1,2})?\s*$/i, ''));
  const exactly = isNumber(column, search);
  return exactly ? sql`(${written} OR ${exactly})` : written;
}

/** Whether a column holds exactly the number that somebody typed. Undefined if they typed none. */
export function isNumber(column: Sql, search: string): Sql | undefined {
  const meant = meantNumber(search);
  return meant === undefined ? undefined : sql`${column} GLOB ${meant}`;
}
