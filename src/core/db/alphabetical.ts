import { spellings } from '#core/data/typed-words.ts';
import { type Sql, sql } from './sql.ts';

/** Texts that share their first 12 letters are ordered by whatever follows in `ORDER BY`. */
const LETTERS = 12;

const accented = spellings.flatMap(([plain = '', ...others]) =>
  [...new Set(others.flatMap((letter) => [letter, letter.toUpperCase()]))].map((letter) => [letter, plain]),
);
const letters = accented.map(([letter]) => letter).join('');
const plainLetters = accented.map(([, plain]) => plain).join('');

/**
 * Orders texts as a dictionary does, without regard to accents and case: `É` stands under `E`.
 *
 *     sql`SELECT * FROM ${parts} ORDER BY ${alphabetical(sql`name`)}, id`
 *
 * SQLite has no function for this. `replace` and `lower` allocate memory, which an encrypted database wipes each time. With
 * them, sorting 10,000 parts takes seconds; letter by letter, some milliseconds.
 */
export function alphabetical(column: Sql): Sql {
  const places = Array.from({ length: LETTERS }, (_, index) => plainLetter(column, index + 1));
  return sql`${places.reduce((text, letter) => sql`${text} || ${letter}`)} COLLATE NOCASE`;
}

function plainLetter(column: Sql, place: number): Sql {
  const letter = sql`substr(${column}, ${place}, 1)`;
  const plain = sql`substr(${plainLetters}, instr(${letters}, ${letter}), 1)`;
  return sql`iif(${letter} > '~', coalesce(nullif(${plain}, ''), ${letter}), ${letter})`;
}
