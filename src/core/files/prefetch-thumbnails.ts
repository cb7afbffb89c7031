import { isOutOfReach } from '#core/api/api-error.ts';
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { parts } from '#core/db/tables/parts.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import type { AttachmentStore } from './attachment-store.ts';
import type { FilesContext } from './files-context.ts';

const AT_ONCE = 50;

/** The photos of open repairs that the member may see, newest first. The server would refuse others. */
export const casePhotos = (viewer: Viewer): Sql =>
  sql`SELECT photo.id FROM ${attachments} photo JOIN ${cases} c ON c.id = photo.case_id
      WHERE ${visibleTo(viewer)} AND photo.deleted_at IS NULL AND c.closed_at IS NULL
        AND photo.upload_status = 'uploaded' AND photo.thumbnail_path IS NOT NULL
        AND NOT EXISTS (SELECT 1 FROM ${downloadCache} WHERE attachment_id = photo.id AND variant = 'thumb')
      ORDER BY photo.created_at DESC LIMIT ${AT_ONCE}`;

/** The photos of the parts catalogue: active parts first, and among them the latest changes. */
export const partPhotos = (tenantId: string): Sql =>
  sql`SELECT photo_attachment_id AS id FROM ${parts}
      WHERE ${liveRowsOf(tenantId)} AND photo_attachment_id IS NOT NULL
        AND NOT EXISTS (
          SELECT 1 FROM ${downloadCache} WHERE attachment_id = photo_attachment_id AND variant = 'thumb'
        )
      ORDER BY is_active DESC, updated_at DESC LIMIT ${AT_ONCE}`;

/** Fetches thumbnails in advance, so that lists can show them without a network. */
export async function prefetchThumbnails(
  { database }: Pick<FilesContext, 'database'>,
  store: AttachmentStore,
  photos: Sql,
): Promise<void> {
  for (const { id } of await database.all(photos, { id: uuid() })) {
    try {
      await store.bytesFor(id, 'thumb');
    } catch (error) {
      // If the server refuses one photo, the others are still fetched.
      if (isOutOfReach(error)) throw error;
    }
  }
}
