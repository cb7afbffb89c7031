/*
 * Checks the life of a saved delivery draft against a test database. A draft with three lines is
 * stored, the parts behind it change, and opening it again has to show the parts as they are now.
 * The delivery is then recorded twice, which must raise the stock once and end the draft.
 */
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { readPart } from '../../data/catalogue/part-detail.ts';
import { receiveStock } from '../../data/stock/receive-stock.ts';
import { deliveryOf, emptyDelivery, withPart } from './delivery.ts';
import { deliveryDraft, draftOf, openDelivery } from './delivery-draft.ts';

it('goes on with a delivery as its parts are by then, until it was recorded', async () => {
  const { db, writer } = testWriter();
  const viewer = someViewer();
  const partOf = async (id: string) => (await readPart(db, viewer, id))!;
  for (const id of ['vis', 'écran', 'batterie']) await db.run(someRow(parts, { id, packQty: 10 }));
  const scanned = [await partOf('vis'), await partOf('écran'), await partOf('batterie')];
  const [screws, screen, battery] = scanned.reduce(withPart, []);
  const typed = {
    ...emptyDelivery('livraison'),
    lines: [
      { ...screws!, qty: 3, inPacks: true, unitCost: 500 },
      { ...screen!, qty: 'invalid' as const },
      battery!,
    ],
    reference: 'F-1',
  };

  const drafts = testDraftStore(deliveryDraft, db).start();
  await drafts.save(draftOf(typed));
  await writer.update(parts, 'vis', { packQty: 12 });
  await writer.delete(parts, 'batterie');
  const left = await openDelivery(db, viewer, drafts);
  // The screws come back with their new pack size, the invalid quantity becomes undefined, and the
  // line of the deleted battery is gone.
  expect(left).toEqual({
    ...typed,
    lines: [
      { ...typed.lines[0], part: await partOf('vis') },
      { ...screen, qty: undefined },
    ],
  });

  // Only the screws go on, the one line that has a quantity.
  const delivery = deliveryOf({ ...left!, lines: left!.lines.slice(0, 1) })!;
  await writer.transaction(receiveStock, delivery);
  // The answer was lost, so it is recorded again.
  await writer.transaction(receiveStock, delivery);
  // 3 packs of 12 make 36. The old pack size would give 30, and counting both recordings 72.
  expect((await partOf('vis')).qtyCache).toBe(36);
  // Once the delivery is recorded, opening gives nothing, and the stored draft is gone too.
  expect(await openDelivery(db, viewer, drafts)).toBeUndefined();
  expect(await drafts.load()).toBeUndefined();
});
