/*
 * Reduces a cart to what can be stored and rebuilds it from the present state of the database.
 * `keptCart` swaps each part and used device for an identifier and adds the time; `openKeptCart`
 * loads that, refuses what is too old, reads the articles again and takes out the lines whose
 * article it does not find. `cartFormat` gives the draft store the check of the stored form and
 * the test for a cart that has become a sale.
 */
import type { JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { sales } from '#core/db/tables/sales.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { HOUR } from '#core/time/durations.ts';
import { readParts } from '#features/parts/data/index.ts';
import { findDeviceByCode } from '#features/used-devices/data/index.ts';
import { type Cart, type CartLine, removeLine } from './cart.ts';

/** After this time the customer has left, too. */
const LONGEST_ABSENCE = HOUR;

/** A cart on its way to another window, where its articles are read anew. */
interface KeptCart extends Omit<Cart, 'lines'> {
  readonly lines: readonly KeptLine[];
  readonly keptAt: number;
}

interface KeptLine extends Omit<CartLine, 'part' | 'usedDevice'> {
  readonly partId: string | undefined;
  /** The reference of the used device. */
  readonly device: string | undefined;
}

/** How a cart is kept. */
export const cartFormat = { encode: (kept: KeptCart) => kept, decode, isSaved };

export const keptCartStoreProvider = memberDraftStore('sales.cart', cartFormat);

export function keptCart(cart: Cart, keptAt: number): KeptCart {
  const lines = cart.lines.map(({ part, usedDevice, ...line }) => ({
    ...line,
    partId: part?.id,
    device: usedDevice?.reference,
  }));
  // `lines` must come after the spread, or the full lines of the cart would take its place.
  return { ...cart, lines, keptAt };
}

/** The cart that the last window has left, without what is no longer there. */
export async function openKeptCart(
  read: Reader,
  viewer: Viewer,
  store: DraftStore<KeptCart>,
  now: number,
): Promise<Cart | undefined> {
  const left = await store.load();
  if (!left || now - left.keptAt > LONGEST_ABSENCE) return undefined;
  const { keptAt, ...cart } = left;
  // Used devices and free lines have no part id; the empty list makes `flatMap` skip them.
  const ids = cart.lines.flatMap(({ partId }) => partId ?? []);
  const found = await readParts(
    read,
    viewer,
    sql`SELECT p.id FROM ${parts} p WHERE p.id IN ${ids} AND ${liveRowsOf(viewer.tenantId, 'p')}`,
  );
  const gone: string[] = [];
  const lines = cart.lines.map(async ({ partId, device, ...line }): Promise<CartLine> => {
    const part = found.find(({ id }) => id === partId);
    const usedDevice = device === undefined ? undefined : await findDeviceByCode(read, viewer, device);
    // A free line has neither identifier, so undefined meets undefined and it stays. For a deleted
    // part, undefined meets an id such as 'cover', and the line goes.
    if (part?.id !== partId || usedDevice?.reference !== device) gone.push(line.key);
    return { ...line, part, ...(usedDevice && { usedDevice }) };
  });
  // The lookups fill `gone` while they run, so all of them must end before it is read below.
  const opened: Cart = { ...cart, lines: await Promise.all(lines) };
  // Each removal also fits the tender to the smaller total. If the last line goes, the result is a
  // fresh cart with a new id and no customer.
  return gone.reduce((rest, key) => removeLine(rest, key), opened);
}

/** Another version of the app may have kept it in another form. */
function decode(stored: JsonObject): KeptCart {
  // The age check calculates with the time, and the lines and amounts are walked as lists. The
  // other fields are taken as they are.
  required(stored, 'keptAt', 'number');
  required(stored, 'lines', 'list');
  required(asObject(stored.tender), 'amounts', 'list');
  return stored as unknown as KeptCart;
}

/**
 * A sale takes over the id of its cart, so one row with this id means that the cart was sold.
 */
async function isSaved(read: Reader, { id }: KeptCart): Promise<boolean> {
  return (await countRows(read, sql`${sales} WHERE id = ${id}`)) > 0;
}
