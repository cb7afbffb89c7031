import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';

/** Gives up the photos of records that the server does not have and never will: they would wait for them for ever. */
export function dropWaitingFiles(recordIds: readonly string[]): Sql[] {
  return [
    sql`DELETE FROM ${uploadQueue} WHERE attachable_id IN ${recordIds}`,
    sql`DELETE FROM ${attachments} WHERE attachable_id IN ${recordIds} AND upload_status = 'pending_upload'`,
  ];
}
