import { readObject } from '#core/data/json.ts';
import { string } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

// The choices in the form and the filters of parts.

/** The categories, in the order that the shop has given them. */
export const partCategoriesProvider = shopQuery('partCategories', [], listPartCategories);

/** The shop's active suppliers. */
export const partSuppliersProvider = shopQuery('partSuppliers', [], (read, { tenantId }) =>
  read.all(
    sql`SELECT id, name FROM ${suppliers} WHERE ${liveRowsOf(tenantId)} AND is_active ORDER BY name`,
    pick(suppliers, 'id', 'name'),
  ),
);

/** All brands that parts have. */
export const partBrandsProvider = shopQuery('partBrands', [], async (read, { tenantId }) => {
  const rows = await read.all(
    sql`SELECT DISTINCT brand FROM ${parts} WHERE ${liveRowsOf(tenantId)} AND trim(brand) <> ''
        ORDER BY brand COLLATE NOCASE`,
    { brand: string() },
  );
  return rows.map(({ brand }) => brand);
});

async function listPartCategories(read: Reader, { tenantId }: OfShop) {
  const rows = await read.all(
    sql`SELECT id, name FROM ${partCategories} WHERE ${liveRowsOf(tenantId)} ORDER BY sort_order, name`,
    pick(partCategories, 'id', 'name'),
  );
  return rows.map(({ id, name }) => ({ id, name: categoryName(name) }));
}

/** A category's name is stored as plain text, or as a JSON object with its translations. */
export function categoryName(stored: string): Text {
  const names = Object.entries(readObject(stored)).filter(([, name]) => typeof name === 'string' && name);
  const french = names.find(([language]) => language === 'fr') ?? names[0];
  return storedText(french ? String(french[1]) : stored, stored);
}
