import type { JsonObject } from '#core/data/json.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { Member } from '../accounts/member.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { visibleRow } from '../sync/visible-rows.ts';

/**
 * A part as this server's calls return it: its synchronised row, with shorter names for the stock, and with objects for
 * what it refers to.
 */
export async function partObject(
  { tx }: ShopWriter,
  member: Member,
  id: string,
): Promise<JsonObject | undefined> {
  const row = await visibleRow(tx, member, parts.name, id);
  if (!row) return undefined;
  const { part_category_id, supplier_id, ...part } = row;
  return {
    ...part,
    part_category: part_category_id && { id: part_category_id },
    supplier: supplier_id && { id: supplier_id },
    qty: part.qty_cache,
    reserved_qty: part.reserved_qty_cache,
    branch_qty: part.branch_qty_cache,
  };
}
