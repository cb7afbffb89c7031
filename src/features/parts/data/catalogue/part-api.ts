import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { type AttachmentApi, attachmentApiProvider } from '#core/files/attachment-api.ts';
import { type PickedFile, prepareImage } from '#core/files/images/prepare-image.ts';
import { type RenderImage, renderImageProvider } from '#core/files/images/render-image.ts';
import { service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { type PartValues, partChanges, partRequest } from './part-request.ts';
import { storeServerPart } from './store-server-part.ts';

/** Parts that go back to their supplier. */
export interface SupplierReturn {
  readonly supplierId: string;
  /** The number of the supplier's paper that backs the return. */
  readonly reference: string;
  readonly note: string;
  readonly lines: readonly { readonly partId: string; readonly qty: number }[];
}

interface Attempt {
  /** Stays the same while the same is tried again, so that it is done once. */
  readonly id: string;
}

interface Context {
  readonly api: Pick<ApiClient, 'call'>;
  readonly files: Pick<AttachmentApi, 'upload'>;
  readonly render: RenderImage;
  readonly database: Database;
  readonly tenantId: () => string;
  /** The answer knows nothing of what this device has not sent yet. */
  readonly sync: () => unknown;
}

/** What only the server does with parts. It answers with the parts as they are now, which show at once. */
export const partApiProvider = service('partApi', (ref) =>
  createPartApi({
    api: ref.watch(apiClientProvider),
    files: ref.watch(attachmentApiProvider),
    render: ref.watch(renderImageProvider),
    database: ref.watch(appDatabaseProvider),
    tenantId: () => ref.read(shopIdProvider) ?? '',
    sync: () => ref.read(syncEngineProvider).requestSync(),
  }),
);

function createPartApi({ api, files, render, database, tenantId, sync }: Context) {
  async function send(method: 'POST' | 'PATCH', path: string, body?: object, key = newId()) {
    const shopId = tenantId();
    const answer = asObject(await api.call({ method, path, body, headers: { 'idempotency-key': key } }));
    const parts = 'parts' in answer ? required(answer, 'parts', 'list') : [answer.data ?? answer];
    await database.transaction(async (tx) => {
      for (const part of parts) await storeServerPart(tx, shopId, asObject(part));
    });
    void sync();
    return answer;
  }

  const change = (id: string, changes: object, key?: string) =>
    send('PATCH', url`/api/v1/parts/${id}`, changes, key);

  return {
    /** Makes a part with that id, however often it is tried. */
    async create(part: PartValues, { id, initialQty, seesCosts }: Attempt & NewPart): Promise<void> {
      const stock = part.trackStock && initialQty > 0 ? { initial_qty: initialQty } : {};
      await send('POST', '/api/v1/parts', { id, ...partRequest(part, seesCosts), ...stock }, id);
    },
    /** Sends what differs from the stored part, if anything does. `confirm`: its stock may be reset. */
    async change(edited: PartValues, stored: StoredPart, { id: key, confirm, seesCosts }: Attempt & Change) {
      const changes = partChanges(edited, stored, seesCosts);
      if (Object.keys(changes).length === 0) return;
      const isConfirmed = confirm && changes.track_stock === false;
      await change(stored.id, isConfirmed ? { ...changes, confirm } : changes, key);
    },
    async makeBarcode(id: string): Promise<string | undefined> {
      const { data } = await send('POST', url`/api/v1/parts/${id}/barcode`);
      const { barcode } = asObject(data) as JsonObject;
      return typeof barcode === 'string' ? barcode : undefined;
    },
    async setPhoto(partId: string, photo: PickedFile): Promise<void> {
      const prepared = await prepareImage(render, photo, 'jpeg');
      const id = newId();
      const fields = { id, attachable_type: 'part', attachable_id: partId, kind: 'part_photo' };
      await files.upload({ id, path: '/api/v1/attachments', fields }, prepared);
      await change(partId, { photo_attachment_id: id });
    },
    async removePhoto(partId: string): Promise<void> {
      await change(partId, { photo_attachment_id: null });
    },
    /** Takes a part out of the catalogue. `confirm`: although pieces are left. */
    async deactivate(id: string, confirm: boolean): Promise<void> {
      await send('POST', url`/api/v1/parts/${id}/deactivate`, { confirm });
    },
    /** Gives the name of the supplier, as the server knows it. */
    async returnToSupplier(
      { supplierId, reference, note, lines }: SupplierReturn,
      { id, branchId }: Attempt & { branchId: string | undefined },
    ): Promise<string | undefined> {
      const why = trimToNull(note);
      const request = {
        batch_id: id,
        supplier_id: supplierId,
        reference: reference.trim(),
        ...(why !== null && { note: why }),
        ...(branchId !== undefined && { branch_id: branchId }),
        lines: lines.map(({ partId, qty }) => ({ part_id: partId, qty })),
      };
      const { supplier } = await send('POST', '/api/v1/stock/supplier-returns', request, id);
      const { name } = (supplier ?? {}) as JsonObject;
      return typeof name === 'string' ? name : undefined;
    },
  };
}

type StoredPart = PartValues & { readonly id: string };

interface NewPart {
  readonly initialQty: number;
  readonly seesCosts: boolean;
}

interface Change {
  readonly confirm: boolean;
  readonly seesCosts: boolean;
}
