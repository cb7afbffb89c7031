import { fileIn } from '#core/api/answer-file.ts';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { addressOpener } from '#core/api/open-address.ts';
import { url } from '#core/api/url.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import {
  type SellerDocumentKind,
  sellerDocumentStoreProvider,
} from '#core/files/records/seller-documents.ts';
import type { Bytes } from '#core/files/seal.ts';
import { connectionRequired } from '#core/l10n/messages.ts';
import { family, live } from '#core/providers/index.ts';
import { askOfSeller } from './ask-of-seller.ts';

/**
 * The photo of the seller's document and their signature. `null` means that there is none, undefined that it is not
 * known.
 */
export type SellerPapers = Readonly<Partial<Record<SellerDocumentKind, Bytes | null>>>;

const namesOnServer = {
  id_document: 'seller_id_photo',
  signature_intake: 'seller_signature',
} as const satisfies Record<SellerDocumentKind, string>;

const kinds = Object.keys(namesOnServer) as SellerDocumentKind[];

/**
 * The papers of a seller while they are on the screen. This device has them until they are sent; afterwards they come
 * from the server and are not kept.
 */
export const sellerPapersProvider = family((usedDeviceId: string) =>
  live<SellerPapers>(
    'sellerPapers',
    (ref) => {
      const store = ref.read(sellerDocumentStoreProvider);
      const open = addressOpener(ref.read(apiClientProvider), ref.read(apiBaseUrlProvider));

      async function load(emit: (papers: SellerPapers) => void): Promise<void> {
        const taken = await kindsTaken(ref.read(appDatabaseProvider), usedDeviceId);
        const kept = await each(async (kind) =>
          taken.has(kind) ? store.thumbnail(usedDeviceId, kind) : null,
        );
        emit(kept);
        if (kinds.every((kind) => kept[kind] !== undefined)) return;
        const path = url`/api/v1/used-devices/${usedDeviceId}`;
        const addresses = await askOfSeller(ref, { path, offline: connectionRequired });
        const papers = await each(async (kind) => {
          if (kept[kind] !== undefined) return kept[kind];
          const address = textOf(objectOf(addresses[namesOnServer[kind]]).url);
          return address ? fileIn(await open(address)) : null;
        });
        emit(papers);
      }

      return (emit, fail) => {
        load(emit).catch(fail);
        return () => {};
      };
    },
    { whileWatched: true },
  ),
);

async function each(
  read: (kind: SellerDocumentKind) => Promise<Bytes | null | undefined>,
): Promise<SellerPapers> {
  return Object.fromEntries(await Promise.all(kinds.map(async (kind) => [kind, await read(kind)] as const)));
}

/** The papers that there are, here or on the server. Nobody needs a connection to hear that there is none. */
async function kindsTaken(read: Reader, usedDeviceId: string): Promise<ReadonlySet<string>> {
  const rows = await read.all(
    sql`SELECT 'id_document' AS kind FROM ${usedDevices} WHERE id = ${usedDeviceId} AND seller_id_attachment_id IS NOT NULL
        UNION SELECT 'signature_intake' FROM ${usedDevices} WHERE id = ${usedDeviceId} AND seller_signature_id IS NOT NULL
        UNION SELECT kind FROM ${attachments} WHERE attachable_id = ${usedDeviceId} AND ${notDeleted()}`,
    { kind: string() },
  );
  return new Set(rows.map(({ kind }) => kind));
}
