/*
 * Reads a shop's part categories as a flat list in which a subcategory names its parent by id.
 */
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { categoryName } from '#features/parts/data/index.ts';

/** All categories of parts. Those that every shop starts with come first. */
export const galleryCategoriesProvider = shopQuery('galleryCategories', [], listCategories);

async function listCategories(read: Reader, { tenantId }: OfShop) {
  // `preset_key IS NULL` is 0 for a category with a key and 1 for one without, so ascending order
  // puts those with a key first.
  const rows = await read.all(
    sql`SELECT id, name, parent_id FROM ${partCategories} WHERE ${liveRowsOf(tenantId)}
        ORDER BY preset_key IS NULL, sort_order, name`,
    pick(partCategories, 'id', 'name', 'parentId'),
  );
  // The rows are already sorted by the stored name, whatever categoryName makes of it.
  return rows.map(({ name, ...category }) => ({ ...category, name: categoryName(name) }));
}
