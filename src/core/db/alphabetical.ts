import { spellings } from './search.ts';
import { type Sql, sql } from './sql.ts';

/**
 * What a dictionary orders a text by: `É` stands under `E`, and `é` with `É`.
 *
 *     sql`SELECT * FROM ${parts} ORDER BY ${alphabetical(sql`name`)}`
 */
export function alphabetical(column: Sql): Sql {
  return sql`iif(${column} GLOB '*[^ -~]*', ${plain(column)}, lower(${column}))`;
}

/** SQLite has no function for it, and its LOWER knows only ASCII. */
function plain(column: Sql): Sql {
  const letters = spellings.flatMap(([letter = '', ...accented]) =>
    [...new Set(accented.flatMap((other) => [other, other.toUpperCase()]))].map((other) => [letter, other]),
  );
  return sql`lower(${letters.reduce((text, [letter, other]) => sql`replace(${text}, ${other!}, ${letter!})`, column)})`;
}
