/*
 * Stores one customer's devices under four repairs in a test database and checks how
 * listCustomerDevices merges them, orders them and picks the spelling to show.
 */
import { expect, it } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { listCustomerDevices } from './customer-devices.ts';

it('knows a device again by its serial number, or else by what it is', async () => {
  const db = testDatabase();
  // Punctuation, spaces and case do not count in a serial number, so b and both devices of c form
  // one group, where c is named once. The serial ' - ' has nothing left to compare, so a falls
  // back to make and model and joins d.
  const brought = [
    { caseId: 'a', serialImei: ' - ', brand: 'sony ', model: 'xz' },
    { caseId: 'b', serialImei: '3568.ab', brand: 'Samsumg' },
    { caseId: 'c', serialImei: ' 35-68 ab ', brand: 'Samsung' },
    { caseId: 'c', serialImei: '3568AB' },
    { caseId: 'd', brand: 'Sony', model: 'XZ' },
  ];
  await db.batch([
    ...['a', 'b', 'c', 'd'].map((id, day) => someRow(cases, { id, customerId: 'amel', receivedAt: day })),
    ...brought.map((device, itemIndex) => someRow(caseItems, { id: `${itemIndex}`, itemIndex, ...device })),
  ]);
  const viewer = someViewer();
  const devices = await listCustomerDevices(db, viewer, 'amel');
  expect(
    devices.map(({ serial, brand, visits }) => [serial, brand, visits.map(({ caseId }) => caseId)]),
  ).toEqual([
    ['35-68 ab', 'Samsung', ['c', 'b']],
    [undefined, 'Sony', ['d', 'a']],
  ]);
});
