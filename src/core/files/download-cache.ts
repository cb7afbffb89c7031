import { integer, string, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { upsert } from '#core/db/write.ts';
import { readStateNumber } from '#core/sync/sync-state.ts';
import { DAY } from '#core/time/durations.ts';
import type { AttachmentVariant } from './attachment-vault.ts';
import type { FilesContext } from './files-context.ts';

const MEGABYTE = 1_048_576;

type Cache = Pick<FilesContext, 'database' | 'vault'>;

const cachedFile = { attachmentId: uuid(), variant: string() };

/** Adds a file to those that may be deleted from this device when room is needed, with its size. */
export function cached(
  attachmentId: string,
  variant: AttachmentVariant,
  sizeBytes: number,
  lastAccessAt: number,
): Sql {
  return upsert(downloadCache, { attachmentId, variant, sizeBytes, lastAccessAt });
}

/** Deletes files that were sealed for a record that was never written, such as papers of a seller who did not sell after all. */
export async function removeForsaken(
  { database, vault, now }: Pick<FilesContext, 'database' | 'vault' | 'now'>,
  tenantId: string,
): Promise<void> {
  const forsaken = await database.all(
    sql`SELECT attachment_id, variant FROM ${downloadCache}
        WHERE attachment_id NOT IN (SELECT id FROM ${attachments} UNION SELECT attachment_id FROM ${uploadQueue})
          AND last_access_at < ${now() - DAY}`,
    cachedFile,
  );
  await removeFiles({ database, vault }, tenantId, forsaken);
}

/**
 * Deletes the least recently used files until the rest fits into the space that is set aside for them. Files that the server
 * does not have stay.
 */
export async function makeRoom({ database, vault }: Cache, tenantId: string): Promise<void> {
  await removeDeleted({ database, vault }, tenantId);
  const limit = (await cacheSizeMb(database)) * MEGABYTE;
  const total = await database.first(
    sql`SELECT coalesce(sum(size_bytes), 0) AS bytes FROM ${downloadCache}`,
    {
      bytes: integer(),
    },
  );
  const excess = (total?.bytes ?? 0) - limit;
  if (excess <= 0) return;
  const leaving = await database.all(
    sql`SELECT attachment_id, variant FROM (
          SELECT *, sum(size_bytes) OVER (ORDER BY last_access_at, attachment_id, variant) - size_bytes AS freed
          FROM ${downloadCache} WHERE attachment_id NOT IN (
            SELECT attachment_id FROM ${uploadQueue}
            UNION SELECT id FROM ${attachments} WHERE upload_status = 'pending_upload'
          )
        ) WHERE freed < ${excess}`,
    cachedFile,
  );
  await removeFiles({ database, vault }, tenantId, leaving);
}

/** Files that the shop has deleted, such as the papers of an anonymised customer, must not stay on any device. */
async function removeDeleted({ database, vault }: Cache, tenantId: string): Promise<void> {
  const deleted = await database.all(
    sql`SELECT attachment_id, variant FROM ${downloadCache} d JOIN ${attachments} a ON a.id = d.attachment_id
        WHERE a.deleted_at IS NOT NULL`,
    cachedFile,
  );
  await removeFiles({ database, vault }, tenantId, deleted);
}

async function removeFiles(
  { database, vault }: Cache,
  tenantId: string,
  files: readonly { attachmentId: string; variant: string }[],
): Promise<void> {
  for (const { attachmentId, variant } of files) {
    await vault.delete(tenantId, attachmentId, variant === 'thumb' ? 'thumb' : 'full');
    await database.run(
      sql`DELETE FROM ${downloadCache} WHERE attachment_id = ${attachmentId} AND variant = ${variant}`,
    );
  }
}

/** Each device has its own setting, in megabytes. */
async function cacheSizeMb(read: Reader): Promise<number> {
  const size = (await readStateNumber(read, 'photo_cache_mb')) ?? 500;
  return Math.min(Math.max(size, 100), 10_000);
}
