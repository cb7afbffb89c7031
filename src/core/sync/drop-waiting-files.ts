import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';

/**
 * Gives up the files of records that the server does not have and never will: they would wait for them for ever. From the disk
 * they go with the next transfers, as nobody else knows of them.
 */
export function dropWaitingFiles(recordIds: readonly string[]): Sql[] {
  const waiting = sql`${attachments} WHERE attachable_id IN ${recordIds} AND upload_status = 'pending_upload'`;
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
