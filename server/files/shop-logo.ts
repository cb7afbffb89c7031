/*
 * Stores the logo of a shop as an attachment and finds the one in use. `keepLogo` adds a row each
 * time and leaves the earlier ones alone; `logoOf` takes the newest, so the latest logo wins.
 */
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import type { ServerContext } from '../context.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { nameOf } from './file-addresses.ts';

/** The id of the logo at the top of the shop's documents. */
export async function logoOf(read: Reader, tenantId: string): Promise<string | undefined> {
  // The id decides between logos created at the same moment, so that repeated reads agree.
  const newest = sql`SELECT id FROM ${attachments} WHERE ${liveRowsOf(tenantId)} AND kind = 'logo'
                     ORDER BY created_at DESC, id DESC LIMIT 1`;
  return (await read.first(newest, pick(attachments, 'id')))?.id;
}

export async function keepLogo(
  shop: ShopWriter,
  files: ServerContext['files'],
  { bytes, mime }: { readonly bytes: Uint8Array; readonly mime: string },
): Promise<void> {
  const id = await shop.create(attachments, {
    kind: 'logo',
    mime,
    sizeBytes: bytes.length,
    disk: 'local',
    uploadStatus: 'uploaded',
    uploadedAt: shop.now,
  });
  // The file is named after the id that `create` returns, so the row comes first.
  await files.write(nameOf({ tenantId: shop.tenantId, id }), bytes);
}
