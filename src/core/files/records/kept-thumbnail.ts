/*
 * Finds the attachment rows of one record and kind in the database, then tries the vault for each
 * until one yields a thumbnail.
 */
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import type { FilesContext } from '../files-context.ts';
import type { AttachmentPurpose } from '../keep-file.ts';
import type { Bytes } from '../seal.ts';

/** The newest thumbnail of this purpose that is still on this device. */
export async function keptThumbnail(
  { database, vault, session }: FilesContext,
  { attachableType, attachableId, kind }: AttachmentPurpose,
): Promise<Bytes | undefined> {
  const tenantId = session()?.tenantId;
  if (!tenantId) return undefined;
  // The id settles the order of rows created at the same moment.
  const files = await database.all(
    sql`SELECT id FROM ${attachments}
        WHERE ${liveRowsOf(tenantId)} AND attachable_type = ${attachableType}
          AND attachable_id = ${attachableId} AND kind = ${kind}
        ORDER BY created_at DESC, id DESC`,
    { id: uuid() },
  );
  // A row can outlive its file, as when a sent seller document is erased from the vault, so older
  // rows are tried too.
  for (const { id } of files) {
    const thumbnail = await vault.read(tenantId, id, 'thumb');
    if (thumbnail) return thumbnail;
  }
  return undefined;
}
