import { newId } from '#core/data/new-id.ts';
import { boolean } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { insert, update, upsert } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import type { AttachmentVariant, Bytes } from './attachment-vault.ts';
import { makeRoom } from './download-cache.ts';
import { type FilesContext, filesContextProvider } from './files-context.ts';
import { asThumbnail, type PreparedFile } from './images/prepare-image.ts';
import { type AttachmentPurpose, keepFile } from './keep-file.ts';

export interface AttachmentStore {
  /**
   * Keeps a photo or a signature on this device and queues it for the server. Gives its id.
   *
   *     await store.saveImage({ attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId }, photo);
   */
  saveImage(purpose: AttachmentPurpose, file: PreparedFile): Promise<string>;
  /** The bytes as this device has them, or else the server. Nothing where neither does. */
  bytesFor(id: string, variant: AttachmentVariant): Promise<Bytes | undefined>;
}

export const attachmentStoreProvider = service('attachmentStore', (ref) =>
  createAttachmentStore(ref.watch(filesContextProvider)),
);

export function createAttachmentStore(context: FilesContext): AttachmentStore {
  const { database, vault, api, render, session, now } = context;
  return {
    async saveImage(purpose, file) {
      const id = newId(now());
      const { attachableType, attachableId, kind, caption = null } = purpose;
      const isSignature = kind.startsWith('signature');
      const treatment = isSignature ? 'untouched' : 'jpeg';
      const { row, thumbSize } = await keepFile(context, id, purpose, file, treatment);
      const { mime, sizeBytes = 0, createdAt } = row;
      const upload = insert(uploadQueue, {
        ...{ attachmentId: id, attachableType, attachableId, kind, caption, mime, sizeBytes },
        ...{ priority: isSignature ? 0 : 1, createdAt, nextAttemptAt: createdAt },
      });
      await database.batch([
        insert(attachments, row),
        ...((await isOfSample(purpose.caseId)) ? [] : [upload]),
        ...(thumbSize === undefined ? [] : [cached(id, 'thumb', thumbSize)]),
      ]);
      return id;
    },

    async bytesFor(id, variant) {
      const tenantId = session()?.tenantId;
      if (!tenantId) return undefined;
      const kept = await vault.read(tenantId, id, variant);
      if (kept) {
        const itsEntry = sql`attachment_id = ${id} AND variant = ${variant}`;
        await database.run(update(downloadCache, { lastAccessAt: now() }, itsEntry));
        return kept;
      }
      if (await isQueued(id)) return undefined;
      const sent = await api.download(id, variant);
      if (!sent) return undefined;
      const bytes = variant === 'thumb' ? await asThumbnail(render, sent) : sent;
      await database.run(cached(id, variant, await vault.write(tenantId, id, variant, bytes)));
      await makeRoom(context, tenantId);
      return bytes;
    },
  };

  /** Notes a file that may leave this device again, as the server has it too. */
  function cached(attachmentId: string, variant: AttachmentVariant, sizeBytes: number) {
    return upsert(downloadCache, { attachmentId, variant, sizeBytes, lastAccessAt: now() });
  }

  /** The server knows nothing of sample repairs. */
  async function isOfSample(caseId: string | undefined): Promise<boolean> {
    if (!caseId) return false;
    const repair = await database.first(sql`SELECT is_demo FROM ${cases} WHERE id = ${caseId}`, {
      isDemo: boolean(),
    });
    return repair?.isDemo ?? false;
  }

  async function isQueued(id: string): Promise<boolean> {
    const answer = await database.first(
      sql`SELECT EXISTS (SELECT 1 FROM ${uploadQueue} WHERE attachment_id = ${id}) AS queued`,
      { queued: boolean() },
    );
    return answer?.queued ?? false;
  }
}
