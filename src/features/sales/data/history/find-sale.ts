import { rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { sales } from '#core/db/tables/sales.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** The id of the sale with the number on a receipt, whenever it was made, if this member may see it. */
export async function findSaleByCode(
  read: Reader,
  viewer: OfShop,
  code: string,
): Promise<string | undefined> {
  const number = withoutMarks(toLatinDigits(code)).trim();
  const sale = await read.first(
    sql`SELECT id FROM ${sales} s WHERE ${rowsInReach(viewer, 's')} AND number = ${number} COLLATE NOCASE`,
    pick(sales, 'id'),
  );
  return sale?.id;
}
