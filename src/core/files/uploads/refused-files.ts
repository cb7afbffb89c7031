import { liveRowsOf } from '#core/db/conditions.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { update } from '#core/db/write.ts';
import type { FilesContext } from '../files-context.ts';

interface Author {
  readonly tenantId: string;
  readonly userId: string;
}

/** Which files the server will not take from a member: ``sql`${attachments} WHERE ${refusedFrom(viewer)}` ``. */
export function refusedFrom({ tenantId, userId }: Author): Sql {
  return sql`upload_status = 'failed' AND ${liveRowsOf(tenantId)} AND created_by = ${userId}`;
}

/** Lets a refused file go out with the next transfers. */
export function queueFileAgain({ database, now }: FilesContext, id: string): Promise<void> {
  return database.batch([
    update(attachments, { uploadStatus: 'pending_upload' }, sql`id = ${id}`),
    update(uploadQueue, { nextAttemptAt: now() }, sql`attachment_id = ${id}`),
  ]);
}

/** Deletes a refused file, which only this device has. */
export async function deleteRefusedFile(
  { database, vault, session }: FilesContext,
  id: string,
): Promise<void> {
  const tenantId = session()?.tenantId;
  if (!tenantId) return;
  await database.batch([
    sql`DELETE FROM ${uploadQueue} WHERE attachment_id = ${id}`,
    sql`DELETE FROM ${attachments} WHERE id = ${id}`,
  ]);
  await vault.erase(tenantId, id);
}
