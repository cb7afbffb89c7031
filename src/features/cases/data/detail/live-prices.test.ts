/*
 * Runs the readers of live prices and of pending moves against a test database that is filled
 * through the same writer and workflows as the app uses. The first test builds a repair in its
 * second cycle and follows one device's price through free labour, parts and an agreed price of 0.
 * The second moves a repair once and expects that move among the pending ones.
 */
import { expect, it } from 'vitest';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { moveCaseStatus } from '../workflow/move-case-status.ts';
import { readLivePrices } from './live-prices.ts';
import { listPendingMoves } from './pending-moves.ts';

it('prices the devices of the current cycle, whose labour may be free', async () => {
  const { db, writer } = testWriter();
  const caseId = 'case';
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id: caseId, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });

  // The device from the intake stays behind in the first cycle, so it must not turn up among the
  // prices.
  const caseCycleId = await writer.create(caseCycles, { caseId, number: 2, openedAt: 1 });
  // With `laborFree` the 700 must not count, which leaves only the parts to pay for.
  const device = {
    itemIndex: 1,
    labelCode: 'R1',
    reportedProblem: 'Encore',
    laborPrice: 700,
    laborFree: true,
  };
  const itemId = await writer.create(caseItems, { ...device, caseId, caseCycleId, cycle: 2 });
  const part = { name: 'Nappe', qty: 2, sellPrice: 150, lineTotal: 300 };
  await writer.create(caseParts, { ...part, caseId, caseItemId: itemId, cycle: 2 });
  // The prices are filtered by the repair's `currentCycle`, so the new device would be left out
  // without this step.
  await writer.update(cases, caseId, { currentCycle: 2, currentCycleId: caseCycleId });

  const prices = await readLivePrices(db, { tenantId: 'shop' }, caseId);
  // Two parts at 150 make 300. Comparing the whole list also proves that the device of the first
  // cycle is absent.
  expect([...prices]).toEqual([[itemId, expect.objectContaining({ total: 300 })]]);

  // A price of 0 is a promise under warranty. Otherwise somebody may have forgotten the costs.
  for (const isWarrantyReturn of [true, false]) {
    const agreed = { decision: 'accepted', agreedPrice: 0, isWarrantyReturn } as const;
    await writer.transaction((tx) => tx.asServerData().update(caseItems, itemId, agreed));
    const free = await readLivePrices(db, { tenantId: 'shop' }, caseId);
    // Parts worth 300 exceed the agreed 0 both times, and only the warranty return silences the
    // overrun.
    expect(free.get(itemId)?.isOverrun).toBe(!isWarrantyReturn);
  }
});

it('shows the moves that the server has not heard of', async () => {
  const { db, writer } = testWriter();
  const repair = { reference: 'MNT-1', customerId: 'c', currency: 'DZD', trackingToken: 't', receivedAt: 1 };
  // The repair is created directly in its status, so the move below is the only transition to be
  // listed.
  const id = await writer.create(cases, { ...repair, status: 'quote_accepted', statusChangedAt: 1 });
  await writer.transaction(moveCaseStatus, { caseId: id, to: 'waiting_parts', note: 'Dalle' });
  expect(await listPendingMoves(db, { tenantId: 'shop' }, id)).toMatchObject([
    { from: 'quote_accepted', to: 'waiting_parts', note: 'Dalle' },
  ]);
});
