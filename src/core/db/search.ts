import { toLatinDigits } from '#core/l10n/digits.ts';
import { type Sql, sql } from './sql.ts';

/** The forms of each letter, beginning with the plain one. */
export const spellings = [
  'aàâäáãå',
  'cç',
  'eéèêë',
  'iîïíì',
  'nñ',
  'oôöóòõ',
  'uùûüú',
  'yÿý',
  'اأإآ',
  'هة',
  'يى',
];

/**
 * Whether a column contains the text, whatever its case and accents: "ecran" finds "Écran", "ايفون" "آيفون", and "٤٢" "42".
 * SQLite's own LOWER knows only ASCII and is slow in an encrypted file, so the pattern lists all forms of each letter.
 *
 *     sql`SELECT * FROM ${parts} WHERE ${contains(sql`name`, search)}`
 */
export function contains(column: Sql, search: string): Sql {
  return sql`${column} GLOB ${`*${Array.from(search.trim(), allForms).join('')}*`}`;
}

function allForms(letter: string): string {
  const lower = letter.toLowerCase();
  const forms = spellings.find((group) => group.includes(lower)) ?? lower;
  const both = [...new Set(forms + forms.toUpperCase() + toLatinDigits(letter))];
  return both.length > 1 || '*?['.includes(letter) ? `[${both.join('')}]` : letter;
}
