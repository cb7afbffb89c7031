import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { update } from '#core/db/write.ts';
import type { FileUpload } from '../attachment-api.ts';
import type { FilesContext } from '../files-context.ts';
import type { AttachmentPurpose } from '../keep-file.ts';
import { sendFile } from './send-file.ts';

interface Road {
  readonly attachableType: AttachmentPurpose['attachableType'];
  /** Where a file of this kind is sent; undefined for kinds that are not sent this way. */
  readonly uploadOf: (id: string, attachableId: string, kind: string) => FileUpload | undefined;
  readonly finalStatuses: readonly number[];
  readonly sent?: (id: string) => Promise<void>;
}

/** Sends files that have an address of their own at their record, in place of the upload queue. */
export async function sendWaitingFiles(
  context: FilesContext,
  tenantId: string,
  { attachableType, uploadOf, finalStatuses, sent }: Road,
): Promise<void> {
  const { database, now } = context;
  const waiting = await database.all(
    sql`SELECT * FROM ${attachments}
        WHERE ${liveRowsOf(tenantId)} AND attachable_type = ${attachableType} AND upload_status = 'pending_upload'
        ORDER BY created_at, id`,
    attachments,
  );
  for (const { id, attachableId, kind, mime } of waiting) {
    const upload = attachableId && kind && uploadOf(id, attachableId, kind);
    if (!upload) continue;
    const outcome = await sendFile(context, tenantId, { ...upload, attachableId, mime }, finalStatuses);
    if (outcome.kind === 'sent') {
      await database.run(
        update(attachments, { uploadStatus: 'uploaded', uploadedAt: now() }, sql`id = ${id}`),
      );
      await sent?.(id);
    } else if (outcome.kind === 'failed' && outcome.final) {
      await database.run(update(attachments, { uploadStatus: 'failed' }, sql`id = ${id}`));
    }
  }
}
