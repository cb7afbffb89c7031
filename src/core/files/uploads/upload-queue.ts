import { uuid } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { update, upsert } from '#core/db/write.ts';
import { dropWaitingFiles } from '#core/sync/drop-waiting-files.ts';
import { HOUR } from '#core/time/durations.ts';
import type { FilesContext } from '../files-context.ts';
import { type SendOutcome, sendFile } from './send-file.ts';

type QueuedUpload = Row<typeof uploadQueue>;

/** The server refuses the file itself, or has another file with this id. */
const finalStatuses = [409, 413, 415, 422];
const FIRST_DELAY = 30_000;
const LONGEST_DELAY = HOUR;

/** Sends the queued files that are due, signatures first. Throws if the server cannot be reached; the remaining files wait. */
export async function uploadPending(context: FilesContext, tenantId: string): Promise<void> {
  const { database, now } = context;
  await dropFilesOfRemoved(database);
  const time = now();
  // A waiting time beyond the longest one can only come from a clock that was ahead, so those files are due as well.
  const due = await database.all(
    sql`SELECT * FROM ${uploadQueue} WHERE next_attempt_at <= ${time} OR next_attempt_at > ${time + LONGEST_DELAY}
        ORDER BY priority, created_at, attachment_id`,
    uploadQueue,
  );
  for (const entry of due) {
    const { attachmentId: id, attachableType, attachableId, kind, caption, mime } = entry;
    const fields = {
      id,
      attachable_type: attachableType,
      attachable_id: attachableId,
      kind,
      ...(caption !== null && { caption }),
    };
    const file = { id, path: '/api/v1/attachments', fields, attachableId, mime };
    await settle(context, entry, await sendFile(context, tenantId, file, finalStatuses));
  }
}

/** The server accepts no more files for a device that was removed from its repair. */
async function dropFilesOfRemoved(database: Database): Promise<void> {
  const removed = await database.all(
    sql`SELECT item.id FROM ${uploadQueue} JOIN ${caseItems} item ON item.id = attachable_id
        WHERE item.deleted_at IS NOT NULL AND NOT item._local_dirty AND NOT item._local_rejected`,
    { id: uuid() },
  );
  if (removed.length > 0) await database.batch(dropWaitingFiles(removed.map(({ id }) => id)));
}

async function settle({ database, now }: FilesContext, entry: QueuedUpload, outcome: SendOutcome) {
  const { attachmentId, attempts } = entry;
  const itsRow = sql`id = ${attachmentId}`;
  const itsEntry = sql`attachment_id = ${attachmentId}`;
  if (outcome.kind === 'sent') {
    await database.batch([
      update(attachments, { uploadStatus: 'uploaded', uploadedAt: now() }, itsRow),
      sql`DELETE FROM ${uploadQueue} WHERE ${itsEntry}`,
      // The server has it now, so it may be deleted here when room is needed.
      upsert(downloadCache, {
        attachmentId,
        variant: 'full',
        sizeBytes: outcome.sealedSize,
        lastAccessAt: now(),
      }),
    ]);
  } else if (outcome.kind === 'failed') {
    const { code: lastError, final } = outcome;
    const nextAttemptAt = final ? null : now() + Math.min(FIRST_DELAY * 2 ** attempts, LONGEST_DELAY);
    await database.batch([
      update(uploadQueue, { attempts: attempts + 1, lastError, nextAttemptAt }, itsEntry),
      ...(final ? [update(attachments, { uploadStatus: 'failed' }, itsRow)] : []),
    ]);
  }
}
