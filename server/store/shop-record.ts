/*
 * Reads and changes the writer's own shop by its tenant id. Changes run directly on the
 * transaction, so they reserve no version and add nothing to `touched`.
 */
import { sql } from '#core/db/sql.ts';
import type { PartialRow, Row } from '#core/db/table.ts';
import { update } from '#core/db/write.ts';
import { shops } from './server-tables.ts';
import type { ShopWriter } from './shop-writer.ts';

export async function readShop({ tx, tenantId }: ShopWriter): Promise<Row<typeof shops>> {
  return (await tx.first(sql`SELECT * FROM ${shops} WHERE id = ${tenantId}`, shops))!;
}

export async function changeShop(
  { tx, tenantId }: ShopWriter,
  changes: PartialRow<typeof shops>,
): Promise<void> {
  await tx.run(update(shops, changes, sql`id = ${tenantId}`));
}
