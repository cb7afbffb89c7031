import type { JsonObject } from '#core/data/json.ts';
import { InvalidAnswerError } from '#core/data/json-fields.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import type { Transaction } from '#core/db/database.ts';
import { parts } from '#core/db/tables/parts.ts';
import { storeAnsweredRows } from '#core/sync/pull/answered-rows.ts';

/**
 * Stores a part from the server's answer. There, category and supplier are objects instead of ids, and fields that the
 * member may not see are missing. Returns the part's id.
 */
export async function storeServerPart(tx: Transaction, tenantId: string, part: JsonObject): Promise<string> {
  const { id } = part;
  if (typeof id !== 'string') throw new InvalidAnswerError('part without id');
  const row = {
    ...part,
    tenant_id: tenantId,
    part_category_id: textOf(objectOf(part.part_category).id) ?? null,
    supplier_id: textOf(objectOf(part.supplier).id) ?? null,
    ...('qty' in part && { qty_cache: part.qty }),
    ...('reserved_qty' in part && { reserved_qty_cache: part.reserved_qty }),
    ...('branch_qty' in part && { branch_qty_cache: part.branch_qty }),
    buy_price: part.buy_price ?? null,
    avg_cost: part.avg_cost ?? null,
    margin_bp: part.margin_bp ?? null,
  };
  await storeAnsweredRows(tx, parts, [row]);
  return id;
}
