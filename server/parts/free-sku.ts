import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** The next unused SKU, such as `P-00042`. */
export async function freeSku({ tx, tenantId }: ShopWriter): Promise<string> {
  const last = await tx.first(
    sql`SELECT coalesce(max(CAST(substr(sku, 3) AS INTEGER)), 0) AS number FROM ${parts}
        WHERE tenant_id = ${tenantId} AND sku GLOB 'P-[0-9][0-9][0-9][0-9][0-9]'`,
    { number: integer() },
  );
  return skuAfter(`P-${last!.number}`);
}

/** The SKU after this one: `P-00043` after `P-00042`. For creating many at once. */
export function skuAfter(sku: string): string {
  return `P-${String(Number(sku.slice(2)) + 1).padStart(5, '0')}`;
}
