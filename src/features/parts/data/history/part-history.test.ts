/*
 * Follows one part through stock movements, repairs and statistics, and compares what different
 * members get to see. The first test builds two repairs by different technicians and reads them as
 * a member who sees everything and as one who sees only their own repairs and no costs. The others
 * check the status shown for an earlier visit and the stock after each movement. Rows are expected
 * latest first.
 */
import { expect, it } from 'vitest';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { listCasePartDevices, listCasePartLines } from '../repair/case-part-lines.ts';
import { readPartMovements } from './part-movements.ts';
import { readPartUsage } from './part-usage.ts';
import { readPartStatistics } from './read-part-statistics.ts';

const everything = someViewer({ userId: 'amel' });
/**
 * The same user as in `everything`, so that differences in the results come from the permissions
 * alone.
 */
const own = someViewer({ userId: 'amel', seesRepairs: 'own', seesCosts: false });
const history = { partId: 'écran', limit: 50 };

it('follows a part into the repairs that the member may see', async () => {
  const { db, writer } = testWriter();
  const currency = 'DZD';
  const times = { receivedAt: 1, statusChangedAt: 1 };
  const movement = { partId: 'écran', type: 'case_use', qty: -1, unitCost: 700 } as const;
  // `MNT-0` belongs to `amel` and `MNT-1` to `karim`, so `own` may see just the first.
  for (const [index, technicianId] of ['amel', 'karim'].entries()) {
    const reference = `MNT-${index}`;
    const caseId = await writer.create(cases, {
      ...times,
      reference,
      currency,
      technicianId,
      customerId: 'c',
      trackingToken: reference,
    });
    const device = {
      caseId,
      caseCycleId: 'x',
      itemIndex: 1,
      labelCode: `${reference}-1`,
      reportedProblem: 'Écran',
    };
    // A device of the first visit that was already given back. It must not appear among the
    // devices below.
    await writer.create(caseItems, { ...device, returnedAt: 5 });
    // This is the one device still in the workshop, and the one the part is used on. Its blank
    // brand must not show up in the label.
    const caseItemId = await writer.create(caseItems, {
      ...device,
      cycle: 2,
      brand: ' ',
      model: index ? 'A52' : null,
    });
    // This one is in the same visit but already returned, so it is left out as well.
    await writer.create(caseItems, { ...device, cycle: 2, itemIndex: 2, returnedAt: 5 });
    const price = { name: 'Écran', sellPrice: 900, lineTotal: 900 };
    await writer.create(caseParts, {
      ...price,
      caseId,
      caseItemId,
      partId: 'écran',
      cycle: 2,
      usedAt: 10 + index,
    });
    await writer.create(stockMovements, { ...movement, caseId, occurredAt: 10 + index });
    // With a model the label is `A52`. With neither brand nor model it falls back to the label
    // code, `MNT-0-1`.
    const label = index ? 'A52' : 'MNT-0-1';
    expect(await listCasePartLines(db, { tenantId: 'shop' }, caseId)).toMatchObject([
      { name: 'Écran', device: label },
    ]);
    expect(await listCasePartDevices(db, { tenantId: 'shop' }, caseId)).toMatchObject([
      { id: caseItemId, label: label },
    ]);
  }

  expect((await readPartMovements(db, everything, history)).rows).toMatchObject([
    { caseReference: 'MNT-1', unitCost: 700 },
    { caseReference: 'MNT-0', unitCost: 700 },
  ]);
  // The colleague's movement stays in the list, because it changed the stock, but it does not tell
  // which repair it was for.
  expect((await readPartMovements(db, own, history)).rows).toMatchObject([
    { caseReference: null, unitCost: null },
    { caseReference: 'MNT-0', unitCost: null },
  ]);
  expect((await readPartUsage(db, everything, history)).rows).toHaveLength(2);
  // Usage, unlike movements, drops the colleague's repair altogether. The part was used in cycle
  // 2, which the reference shows as `-R1`.
  expect((await readPartUsage(db, own, history)).rows).toMatchObject([
    { caseReference: 'MNT-0-R1', state: 'used', at: 10 },
  ]);
  // Both repairs sold the part for 900, so the average is 900. `today` is set shortly after the
  // tiny timestamps of the uses.
  expect(await readPartStatistics(db, everything, 'écran', { today: '1970-01-05' })).toMatchObject({
    averageSellPrice: 900,
  });
});

it('tells how the visit ended on which a part was used, also once the device is back', async () => {
  const { db } = testWriter();
  // The case's own status describes visit 2, the current one. Visit 1 has ended, so its status
  // must come from the `outcome` of its cycle.
  await db.batch([
    someRow(cases, { id: 'c', reference: 'MNT-1', status: 'in_progress', currentCycle: 2 }),
    someRow(caseCycles, { id: 'y', caseId: 'c', number: 1, outcome: 'delivered' }),
    ...[1, 2].map((cycle) =>
      someRow(caseParts, {
        id: `${cycle}`,
        caseId: 'c',
        partId: 'écran',
        cycle,
        usedAt: cycle,
        sellPrice: 0,
        lineTotal: 0,
      }),
    ),
  ]);
  const used = (await readPartUsage(db, everything, history)).rows;
  expect(used.map(({ caseReference, caseStatus }) => [caseReference, caseStatus])).toEqual([
    ['MNT-1-R1', 'in_progress'],
    ['MNT-1', 'delivered'],
  ]);
});

it('tells what was in stock after each movement, of the branches that the member sees', async () => {
  const { db } = testWriter();
  // Branch, change, and the stored stock of the whole shop afterwards: 3, then 3 + 5 = 8, then 8 -
  // 3 = 5.
  const moves = [
    ['centre', 3, 3],
    ['est', 5, 8],
    ['centre', -3, 5],
  ] as const;
  await db.batch(
    moves.map(([branchId, qty, qtyAfter], at) => {
      // The index serves as id and as time, which fixes the order of the movements.
      const movement = { id: `${at}`, partId: 'écran', type: 'initial', occurredAt: at } as const;
      return someRow(stockMovements, { ...movement, branchId, qty, qtyAfter });
    }),
  );
  const stockOf = async (viewer: typeof everything) =>
    (await readPartMovements(db, viewer, history)).rows.map(({ qtyAfter }) => qtyAfter);
  expect(await stockOf(everything)).toEqual([5, 8, 3]);
  // Seen from `centre` alone the stock goes from 3 to 3 - 3 = 0. The stored 5 would give away the
  // pieces in `est`, whose movement is missing too.
  expect(await stockOf(someViewer({ branchIds: ['centre'] }))).toEqual([0, 3]);
});
