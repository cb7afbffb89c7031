import { isFile } from '#core/api/answer-file.ts';
import { newId } from '#core/data/new-id.ts';
import { boolean } from '#core/db/column.ts';
import type { Reader, Transaction } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { uploadQueue } from '#core/db/tables/upload-queue.ts';
import { insert, update } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import type { AttachmentVariant } from './attachment-vault.ts';
import { cached, makeRoom } from './download-cache.ts';
import { type FilesContext, filesContextProvider } from './files-context.ts';
import { asThumbnail, type ImageTreatment, type PreparedFile } from './images/prepare-image.ts';
import { type AttachmentPurpose, keepFile } from './keep-file.ts';
import type { Bytes } from './seal.ts';

export interface SealedFile {
  /** Does nothing if the file is already attached. */
  attach(tx: Transaction, purpose: AttachmentPurpose): Promise<void>;
}

export interface AttachmentStore {
  /**
   * Stores a photo or signature on this device and queues it for the server. Returns its id.
   *
   *     await store.saveImage({ attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId }, photo);
   */
  saveImage(purpose: AttachmentPurpose, file: PreparedFile): Promise<string>;
  /**
   * Stores a photo for a record that is about to be written. `attach` then writes the photo's rows in the record's
   * transaction, so that neither can exist without the other:
   *
   *     const photo = await store.seal(id, picture);
   *     await writer.transaction(async (tx) => {
   *       const attachableId = await tx.create(caseItems, device);
   *       await photo.attach(tx, { attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId });
   *     });
   */
  seal(id: string, file: PreparedFile, treatment?: ImageTreatment): Promise<SealedFile>;
  /** The bytes from this device, or else from the server. Undefined if neither has them. */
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
      const sealed = await seal(id, file, purpose.kind.startsWith('signature') ? 'untouched' : 'jpeg');
      await database.transaction((tx) => sealed.attach(tx, purpose));
      return id;
    },

    seal,

    async bytesFor(id, variant) {
      const tenantId = session()?.tenantId;
      if (!tenantId) return undefined;
      const kept = await vault.read(tenantId, id, variant);
      // An earlier version also kept the pages that somebody else had sent in place of photos. Those are fetched again.
      if (kept && isFile(kept)) {
        const itsEntry = sql`attachment_id = ${id} AND variant = ${variant}`;
        await database.run(update(downloadCache, { lastAccessAt: now() }, itsEntry));
        return kept;
      }
      if (await isThere(database, sql`${uploadQueue} WHERE attachment_id = ${id}`)) return kept;
      const sent = await api.download(id, variant);
      if (!sent) return undefined;
      const bytes = variant === 'thumb' ? await asThumbnail(render, sent) : sent;
      await database.run(cached(id, variant, await vault.write(tenantId, id, variant, bytes), now()));
      await makeRoom(context, tenantId);
      return bytes;
    },
  };

  async function seal(
    id: string,
    file: PreparedFile,
    treatment: ImageTreatment = 'jpeg',
  ): Promise<SealedFile> {
    const { row, size, thumbSize } = await keepFile(context, id, file, treatment);
    // Until the record is written, the photo counts as a file that may be deleted to make room.
    const thumb = thumbSize === undefined ? [] : [cached(id, 'thumb', thumbSize, now())];
    await database.batch([cached(id, 'full', size, now()), ...thumb]);
    return {
      async attach(tx, purpose) {
        const { attachableType, attachableId, kind, caption = null, caseId = null } = purpose;
        const [isAttached, isOfSample] = await Promise.all([
          isThere(tx, sql`${attachments} WHERE id = ${id}`),
          isThere(tx, sql`${cases} WHERE id = ${caseId} AND is_demo`),
        ]);
        if (isAttached) return;
        await tx.run(insert(attachments, { ...purpose, ...row }));
        // The server is not told of sample repairs, so this is the only copy and must not be deleted.
        if (isOfSample) {
          await tx.run(sql`DELETE FROM ${downloadCache} WHERE attachment_id = ${id} AND variant = 'full'`);
          return;
        }
        const { mime, sizeBytes = 0, createdAt } = row;
        const entry = { attachmentId: id, attachableType, attachableId, kind, caption, mime, sizeBytes };
        const priority = kind.startsWith('signature') ? 0 : 1;
        await tx.run(insert(uploadQueue, { ...entry, priority, createdAt, nextAttemptAt: createdAt }));
      },
    };
  }
}

async function isThere(read: Reader, rows: Sql): Promise<boolean> {
  const answer = await read.first(sql`SELECT EXISTS (SELECT 1 FROM ${rows}) AS there`, { there: boolean() });
  return answer?.there ?? false;
}
