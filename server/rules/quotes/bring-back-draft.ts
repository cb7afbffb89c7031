import { sql } from '#core/db/sql.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../../sync/operation.ts';

/**
 * Restores a deleted draft whose customer has it all the same: another device has sent it or noted their answer before it heard
 * of the deletion. Returns whether anything was restored.
 */
export async function bringBackDraft(
  shop: ShopWriter,
  { entity, entity_id: id, meta }: PushOperation,
): Promise<boolean> {
  if (entity !== quotes.name || !['sent', 'decision'].includes(String(meta?.action))) return false;
  const quote = await shop.read(quotes, id);
  if (!quote?.deletedAt) return false;
  await shop.update(quotes, id, { deletedAt: null });
  for (const table of [quoteItems, quoteLines]) {
    // What was taken out of the quote before stays out.
    const along = sql`SELECT id FROM ${table} WHERE quote_id = ${id} AND deleted_at = ${quote.deletedAt}`;
    for (const row of await shop.tx.all(along, { id: table.columns.id })) {
      await shop.update(table, row.id, { deletedAt: null });
    }
  }
  return true;
}
