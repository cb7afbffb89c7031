import { nullable, string, timestamp, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { refusedFrom } from '#core/files/uploads/refused-files.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';

const columns = {
  id: uuid(),
  mime: string(),
  createdAt: timestamp(),
  /** Unknown for receipts and the papers of sellers. */
  errorCode: nullable(string()),
  /** The number of the repair or used device that it belongs to. */
  reference: nullable(string()),
};

/** A photo or document that the server will not take. */
export type RefusedFile = Awaited<ReturnType<typeof listRefusedFiles>>[number];

export const refusedFilesProvider = shopQuery('refusedFiles', [], listRefusedFiles);

function listRefusedFiles(read: Reader, viewer: Viewer) {
  return read.all(
    sql`SELECT id, mime, created_at,
               (SELECT last_error FROM ${uploadQueue} WHERE attachment_id = file.id) AS error_code,
               coalesce((SELECT reference FROM ${cases} WHERE id = file.case_id),
                        (SELECT reference FROM ${usedDevices} WHERE id = file.attachable_id)) AS reference
        FROM ${attachments} file WHERE ${refusedFrom(viewer)} ORDER BY created_at, id`,
    columns,
  );
}
