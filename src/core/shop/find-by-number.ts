import { uuid } from '#core/db/column.ts';
import { rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { quotes } from '#core/db/tables/quotes.ts';
import type { sales } from '#core/db/tables/sales.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { OfShop } from './viewer.ts';

/** The id of the sale or quote with the number on a paper, whenever it was made, if this member may see it. */
export async function findByNumber(
  read: Reader,
  table: typeof sales | typeof quotes,
  viewer: OfShop,
  code: string,
): Promise<string | undefined> {
  const number = withoutMarks(toLatinDigits(code)).trim();
  const found = await read.first(
    sql`SELECT id FROM ${table} t WHERE ${rowsInReach(viewer, 't')} AND number = ${number} COLLATE NOCASE`,
    { id: uuid() },
  );
  return found?.id;
}
