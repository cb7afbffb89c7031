/*
 * Checks what readCaseDetail puts together for one repair. Before each test an intake with two
 * devices is saved through the sync writer, and the tests then add rows to the database or change
 * the repair before they read it again.
 */
import { beforeEach, expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import type { Database } from '#core/db/database.ts';
import { branches } from '#core/db/tables/branches.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { devicesOfCurrentCycle, readCaseDetail } from './case-detail.ts';

const viewer = someViewer();

let db: Database;
let writer: SyncWriter;
let itemIds: readonly string[];

beforeEach(async () => {
  ({ db, writer } = testWriter({ branchId: 'b1' }));
  const customer = { name: 'Amel', phone: '+213555123456' };
  const devices = [{ problem: 'Écran', accessories: ['sim'] }, { problem: 'Batterie' }];
  // The ids of the two devices are kept in the order of intake, so that tests can tell them from
  // devices of later visits.
  ({ itemIds } = await writer.transaction(
    saveIntake,
    { id: 'case', customer, devices, priority: 'normal' },
    { currency: 'DZD', isOffline: false },
  ));
});

it('reads a reopened repair with the devices and moves of all its cycles', async () => {
  const place = { caseId: 'case', caseCycleId: 'second' };
  // A device of the second visit, beside the two from intake that belong to the first.
  const device = { cycle: 2, itemIndex: 1, labelCode: 'R1', reportedProblem: 'Encore', brand: 'Samsung' };
  // These rows go straight into the database, not through the writer, which allows a status that
  // the app does not know: 'lost'.
  await db.batch([
    someRow(caseItems, { ...place, ...device, id: 'again' }),
    someRow(caseStatusHistory, { ...place, id: 'h1', toStatus: 'pending', occurredAt: 1 }),
    someRow(caseStatusHistory, {
      ...place,
      id: 'h2',
      fromStatus: 'lost' as CaseStatus,
      toStatus: 'inspected',
      occurredAt: 2,
    }),
    someRow(caseParts, {
      id: 'p',
      caseId: 'case',
      caseItemId: itemIds[1]!,
      name: 'Batterie',
      sellPrice: 1,
      lineTotal: 1,
    }),
  ]);
  // Makes the second cycle the current one. The fee lines hold one entry without a type and one
  // that is no object.
  await writer.update(cases, 'case', {
    currentCycle: 2,
    extraFeeLines: '[{"id":"f","label":"Taxi","amount":9}, 3]',
  });

  const detail = (await readCaseDetail(db, viewer, 'case'))!;
  // The summary describes the present visit alone: its one device is counted, and the name is the
  // make by itself, as the model is missing.
  expect(detail.summary).toMatchObject({ customerName: 'Amel', device: 'Samsung', itemCount: 1 });
  expect(detail.devices.map(({ id }) => id)).toEqual([...itemIds, 'again']);
  expect(detail.devices[0]).toMatchObject({ accessories: ['sim'], decision: 'pending' });
  expect(devicesOfCurrentCycle(detail).map(({ id }) => id)).toEqual(['again']);
  // Newest first. The unknown status 'lost' reads as null, just like the move that has no earlier
  // status.
  expect(detail.history).toMatchObject([
    { from: null, to: 'inspected' },
    { from: null, to: 'pending' },
  ]);
  expect(detail.itemIdsWithParts).toEqual(new Set([itemIds[1]]));
  // The bare 3 is dropped, and the line without a type becomes 'other'.
  expect(detail.feeLines).toEqual([{ id: 'f', type: 'other', label: 'Taxi', amount: 9 }]);
  // The writer works in branch b1, but no branch is stored yet, so there is no name to show.
  expect(detail).toMatchObject({ isPaid: false, branchName: null, isCustomerBlacklisted: false });
});

it('names the branch only where there are several', async () => {
  const add = (id: string) => db.run(someRow(branches, { id }));
  await add('b1');
  expect(await readCaseDetail(db, viewer, 'case')).toMatchObject({ branchName: null });
  await add('b2');
  expect(await readCaseDetail(db, viewer, 'case')).toMatchObject({ branchName: 'b1' });
});

// The intake names no technician, so the repair stays hidden until it is assigned to the viewer,
// whose user id has to be 'karim' for the last check to hold.
it("hides other people's repairs from who sees only their own", async () => {
  const own = someViewer({ seesRepairs: 'own' });
  expect(await readCaseDetail(db, own, 'case')).toBeUndefined();
  await writer.update(cases, 'case', { technicianId: 'karim' });
  expect(await readCaseDetail(db, own, 'case')).toBeDefined();
});
