import { url } from '#core/api/url.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError } from '#core/data/json-fields.ts';
import { objectOf, objectsOf, textOf } from '#core/data/json-values.ts';
import { newId } from '#core/data/new-id.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { type AttachmentApi, attachmentApiProvider } from '#core/files/attachment-api.ts';
import { type PickedFile, prepareImage } from '#core/files/images/prepare-image.ts';
import { type RenderImage, renderImageProvider } from '#core/files/images/render-image.ts';
import { service } from '#core/providers/index.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import { needsConnection, returnNeedsConnection } from '../../texts.ts';
import { type PartValues, partChanges, partRequest } from './part-request.ts';
import { storeServerPart } from './store-server-part.ts';

/** A return of parts to their supplier. */
export interface SupplierReturn {
  readonly supplierId: string;
  /** The number of the supplier's document for the return. */
  readonly reference: string;
  readonly note: string;
  readonly lines: readonly { readonly partId: string; readonly qty: number }[];
}

interface Attempt {
  /** The same for each attempt, so that the action is carried out once. */
  readonly id: string;
}

interface Context {
  readonly server: ServerAction;
  readonly files: Pick<AttachmentApi, 'upload'>;
  readonly render: RenderImage;
}

/**
 * Actions on parts that only the server can carry out. It answers with the changed parts, which are stored at once.
 */
export const partApiProvider = service('partApi', (ref) =>
  createPartApi({
    server: ref.watch(serverActionProvider),
    files: ref.watch(attachmentApiProvider),
    render: ref.watch(renderImageProvider),
  }),
);

export function createPartApi({ server, files, render }: Context) {
  const act = (path: string, partIds: readonly string[], body: object, deed: Partial<Deed> = {}) => {
    const { id = newId(), ...more } = deed;
    const read = (answer: unknown) => readParts(answer, partIds);
    return server.act({ id, path, body, offline: needsConnection, read, store: storeParts, ...more });
  };

  const change = (id: string, changes: object) =>
    server.change({
      path: url`/api/v1/parts/${id}`,
      body: changes,
      offline: needsConnection,
      read: (answer) => readParts(answer, [id]),
      store: storeParts,
    });

  return {
    /** Creates a part with this id. Trying again does not create another one. */
    async create(
      part: PartValues,
      { id, initialQty, branchId, seesCosts }: Attempt & NewPart,
    ): Promise<void> {
      const hasStock = part.trackStock && initialQty > 0;
      const stock = hasStock ? { initial_qty: initialQty, branch_id: branchId } : {};
      const request = { id, ...partRequest(part, seesCosts), ...stock };
      await act('/api/v1/parts', [id], request, { id, findMade: findMadePart });
    },
    /** Sends only the fields that differ. `confirm` allows the server to reset the stock. */
    async change(edited: PartValues, stored: StoredPart, { seesCosts, ...consent }: Change) {
      const changes = partChanges(edited, stored, seesCosts);
      if (Object.keys(changes).length === 0) return;
      await change(stored.id, changes.track_stock === false ? { ...changes, ...consent } : changes);
    },
    async makeBarcode(id: string): Promise<string | undefined> {
      const { parts } = await act(url`/api/v1/parts/${id}/barcode`, [id], {});
      return textOf(parts[0]?.barcode);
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
    /** Removes a part from the catalogue. */
    async deactivate(id: string, consent: StockConsent): Promise<void> {
      await act(url`/api/v1/parts/${id}/deactivate`, [id], consent);
    },
    /** Returns the supplier's name, as the server knows it. */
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
      const deed = { id, offline: returnNeedsConnection, findMade: findBookedReturn };
      const partIds = lines.map(({ partId }) => partId);
      const { supplier } = await act('/api/v1/stock/supplier-returns', partIds, request, deed);
      return textOf(objectOf(supplier).name);
    },
  };
}

type Deed = Pick<Parameters<ServerAction['act']>[0], 'id' | 'offline' | 'findMade'>;

/** A part that was created although the answer was lost. */
const findMadePart: Deed['findMade'] = async (lost, read) => {
  const made = await read.first(
    sql`SELECT * FROM ${parts} WHERE id IN ${lost.map(({ id }) => id)}`,
    pick(parts, 'id', 'name'),
  );
  return made && { id: made.id, told: new MadeAfterAll(made.name) };
};

const findBookedReturn: Deed['findMade'] = async (lost, read) => {
  const booked = await read.first(
    sql`SELECT batch_id AS id, document_ref FROM ${stockMovements} WHERE batch_id IN ${lost.map(({ id }) => id)}`,
    { id: uuid(), ...pick(stockMovements, 'documentRef') },
  );
  return booked && { id: booked.id, told: new MadeAfterAll(booked.documentRef ?? '') };
};

interface AnsweredParts {
  readonly parts: readonly JsonObject[];
  readonly supplier?: unknown;
}

/** The changed parts in the server's answer, which are the ones in question: several, or one with or without a wrapper. */
function readParts(value: unknown, partIds: readonly string[]): AnsweredParts {
  const answer = asObject(value);
  const { parts = [answer.data ?? answer], supplier } = answer;
  const changed = objectsOf(parts);
  if (changed.length === 0 || !changed.every(({ id }) => partIds.includes(String(id))))
    throw new InvalidAnswerError('expected parts');
  return { parts: changed, supplier };
}

async function storeParts(tx: Transaction, { parts }: AnsweredParts, tenantId: string): Promise<void> {
  for (const part of parts) await storeServerPart(tx, tenantId, part);
}

type StoredPart = PartValues & { readonly id: string };

interface NewPart {
  readonly initialQty: number;
  /** The branch that has the initial pieces. */
  readonly branchId?: string | undefined;
  readonly seesCosts: boolean;
}

/** A member agrees that the remaining pieces of a part are no longer counted. */
export interface StockConsent {
  readonly confirm: boolean;
  /** The stock that was on the screen at that time. */
  readonly seen?: { readonly stock: number };
}

interface Change extends StockConsent {
  readonly seesCosts: boolean;
}
