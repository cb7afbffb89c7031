import { url } from '#core/api/url.ts';
import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import { cached } from '../download-cache.ts';
import { type FilesContext, filesContextProvider } from '../files-context.ts';
import type { PickedFile } from '../images/prepare-image.ts';
import { keepFile } from '../keep-file.ts';
import type { Bytes } from '../seal.ts';
import { sendWaitingFiles } from '../uploads/send-waiting-files.ts';
import { keptThumbnail } from './kept-thumbnail.ts';

export type SellerDocumentKind = 'id_document' | 'signature_intake';

/** The last part of the address to which each kind is sent. */
const segments: Readonly<Record<string, string | undefined>> = {
  id_document: 'seller-id-photo',
  signature_intake: 'seller-signature',
} satisfies Record<SellerDocumentKind, string>;

/** A seller's paper, stored on this device. */
export interface SealedSellerDocument {
  attach(tx: Transaction, usedDeviceId: string): Promise<void>;
}

/**
 * The identity document and signature of people who sell the shop a used device. This is personal data, so it stays on this
 * device only until the server has it.
 */
export interface SellerDocumentStore {
  /**
   * Stores a paper for a purchase that is about to be written. `attach` then writes its row in the same transaction, so that
   * neither can exist without the other:
   *
   *     const signature = await store.seal(id, 'signature_intake', png);
   *     await writer.transaction((tx) => buyDevice(tx, { ...purchase, papers: [signature] }));
   */
  seal(id: string, kind: SellerDocumentKind, file: PickedFile): Promise<SealedSellerDocument>;
  /** Undefined once the paper has been sent. */
  thumbnail(usedDeviceId: string, kind: SellerDocumentKind): Promise<Bytes | undefined>;
  sendWaiting(tenantId: string): Promise<void>;
}

export const sellerDocumentStoreProvider = service('sellerDocumentStore', (ref) =>
  createSellerDocumentStore(ref.watch(filesContextProvider)),
);

function createSellerDocumentStore(context: FilesContext): SellerDocumentStore {
  const { database, vault, now } = context;
  const attachableType = 'used_device';
  /** Files that were already deleted since the start of the app. */
  const gone = new Set<string>();
  const refused = new Set<string>();

  /**
   * Deletes papers once the shop has erased the seller's data. The name can also be missing because this member may not see
   * it; then only papers that the server has are deleted.
   */
  async function eraseWithTheirSellers(tenantId: string): Promise<void> {
    const documents = await database.all(
      sql`SELECT document.id FROM ${attachments} document JOIN ${usedDevices} device ON device.id = attachable_id
          WHERE document.tenant_id = ${tenantId} AND attachable_type = ${attachableType}
            AND upload_status <> 'pending_upload'
            AND (device.seller_data_purged_at IS NOT NULL
              OR (device.seller_name IS NULL AND upload_status = 'uploaded'))`,
      { id: uuid() },
    );
    for (const { id } of documents) {
      if (gone.has(id)) continue;
      await vault.erase(tenantId, id);
      gone.add(id);
    }
  }

  return {
    async seal(id, kind, file) {
      const { row, size } = await keepFile(context, id, file, 'sameType');
      // Until the purchase is written, the paper may be deleted like any cached file.
      await database.batch([cached(id, 'full', size, now()), cached(id, 'thumb', 0, now())]);
      return {
        attach: (tx, attachableId) =>
          tx.batch([
            insert(attachments, { attachableType, attachableId, kind, ...row }),
            sql`DELETE FROM ${downloadCache} WHERE attachment_id = ${id}`,
          ]),
      };
    },

    thumbnail: (attachableId, kind) => keptThumbnail(context, { attachableType, attachableId, kind }),

    async sendWaiting(tenantId) {
      await sendWaitingFiles(context, tenantId, {
        attachableType,
        uploadOf(id, usedDeviceId, kind) {
          const segment = segments[kind];
          if (!segment) return undefined;
          return { id, path: url`/api/v1/used-devices/${usedDeviceId}/${segment}`, fields: { id } };
        },
        refused,
        finalStatuses: [404, 409, 413, 415, 422],
        sent: (id) => vault.erase(tenantId, id),
      });
      await eraseWithTheirSellers(tenantId);
    },
  };
}
