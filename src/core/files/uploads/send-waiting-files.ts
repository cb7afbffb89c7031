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
  /** What the server has refused to whom since the start of the app. The next member may be allowed to send it. */
  readonly refused: Set<string>;
  readonly sent?: (id: string) => Promise<void>;
}

/** Sends files that have an address of their own at their record, in place of the upload queue. */
export async function sendWaitingFiles(
  context: FilesContext,
  tenantId: string,
  { attachableType, uploadOf, finalStatuses, refused, sent }: Road,
): Promise<void> {
  const { database, now, session } = context;
  const waiting = await database.all(
    sql`SELECT * FROM ${attachments}
        WHERE ${liveRowsOf(tenantId)} AND attachable_type = ${attachableType} AND upload_status = 'pending_upload'
        ORDER BY created_at, id`,
    attachments,
  );
  for (const { id, attachableId, kind, mime } of waiting) {
    const upload = attachableId && kind && uploadOf(id, attachableId, kind);
    const attempt = `${id} ${session()?.userId}`;
    if (!upload || refused.has(attempt)) continue;
    const outcome = await sendFile(context, tenantId, { ...upload, attachableId, mime }, finalStatuses);
    if (outcome.kind === 'sent') {
      await database.run(
        update(attachments, { uploadStatus: 'uploaded', uploadedAt: now() }, sql`id = ${id}`),
      );
      await sent?.(id);
    } else if (outcome.kind === 'failed') {
      if (outcome.code === 'forbidden') refused.add(attempt);
      if (outcome.final) await database.run(update(attachments, { uploadStatus: 'failed' }, sql`id = ${id}`));
    }
  }
}
