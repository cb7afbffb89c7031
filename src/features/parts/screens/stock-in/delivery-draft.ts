/*
 * Converts a typed delivery to and from the reduced shape in which a member's unfinished one is
 * kept. On the way out, draftOf swaps each part for its id; on the way back, the store's JSON
 * passes through decode, and openDelivery joins the ids with freshly read parts. The delivery id
 * goes through both directions unchanged, because isSaved uses it to ask whether that delivery has
 * been received.
 */
import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { readParts } from '../../data/catalogue/part-summary.ts';
import { isReceived } from '../../data/stock/receive-stock.ts';
import type { DeliveryLine, TypedDelivery } from './delivery.ts';

/** An unfinished delivery as it is kept. It holds the ids of its parts, which are read anew when it is continued. */
export interface DeliveryDraft extends Omit<TypedDelivery, 'lines'> {
  readonly lines: readonly DraftLine[];
}

/**
 * A line names its part by id alone, so name, price and pack size cannot go stale in a draft.
 */
type DraftLine = Omit<DeliveryLine, 'part'> & { readonly partId: string };

export const deliveryDraft = {
  encode: (draft: DeliveryDraft) => draft,
  decode,
  isSaved: (read: Reader, { id }: DeliveryDraft) => isReceived(read, id),
};

export const deliveryDraftStoreProvider = memberDraftStore('parts.delivery_draft', deliveryDraft);

/**
 * Reduces both figures with numberIn, because decode reads them back as optional numbers. Supplier
 * and reference of a line are kept even while differs is off.
 */
export function draftOf({ lines, ...delivery }: TypedDelivery): DeliveryDraft {
  return {
    ...delivery,
    lines: lines.map(({ part, qty, unitCost, ...line }) => ({
      ...line,
      partId: part.id,
      qty: numberIn(qty),
      unitCost: numberIn(unitCost),
    })),
  };
}

function decode(stored: JsonObject): DeliveryDraft {
  return {
    id: required(stored, 'id', 'text'),
    ...decodeSource(stored),
    lines: required(stored, 'lines', 'list').map((item) => {
      const line = asObject(item);
      return {
        partId: required(line, 'partId', 'text'),
        qty: optional(line, 'qty', 'number'),
        unitCost: optional(line, 'unitCost', 'number'),
        inPacks: required(line, 'inPacks', 'flag'),
        differs: required(line, 'differs', 'flag'),
        ...decodeSource(line),
      };
    }),
  };
}

/**
 * Shared by the delivery and its lines, which both carry these two fields. A missing supplier
 * becomes null, the value the form uses for no choice.
 */
function decodeSource(stored: JsonObject) {
  return {
    supplierId: optional(stored, 'supplierId', 'text') ?? null,
    reference: required(stored, 'reference', 'text'),
  };
}

/** The kept delivery with the present data of its parts. Undefined if there is none. */
export async function openDelivery(
  read: Reader,
  viewer: Viewer,
  drafts: DraftStore<DeliveryDraft>,
): Promise<TypedDelivery | undefined> {
  const draft = await drafts.load();
  if (!draft) return undefined;
  const ids = draft.lines.map(({ partId }) => partId);
  const found = await readParts(
    read,
    viewer,
    sql`SELECT p.id FROM ${parts} p WHERE p.id IN ${ids} AND ${liveRowsOf(viewer.tenantId, 'p')}`,
  );
  // Keeps the order of the draft, not of the query. A line whose part is no longer found is
  // dropped: with parts a and b kept and b since removed, the line of a remains. If none is found,
  // the result is a delivery without lines, not undefined.
  const lines = draft.lines.flatMap(({ partId, ...line }): DeliveryLine[] => {
    const part = found.find(({ id }) => id === partId);
    return part ? [{ ...line, part }] : [];
  });
  return { ...draft, lines };
}
