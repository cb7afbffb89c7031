import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';

/**
 * Gives up photos and papers of a record that the server does not have, once it is clear that it never will. The files
 * themselves go with the next transfers, which delete what no record names.
 */
export function dropWaitingFiles(recordIds: readonly string[]): Sql[] {
  const waiting = sql`${attachments} WHERE attachable_id IN ${recordIds} AND upload_status <> 'uploaded'`;
  const leave = (variant: string) =>
    sql`INSERT OR IGNORE INTO ${downloadCache} (attachment_id, variant, size_bytes, last_access_at)
        SELECT id, ${variant}, size_bytes, 0 FROM ${waiting}`;
  return [
    leave('full'),
    leave('thumb'),
    sql`DELETE FROM ${uploadQueue} WHERE attachable_id IN ${recordIds}`,
    sql`DELETE FROM ${waiting}`,
  ];
}
