/*
 * Follows one repair between two devices of a shop, the owner's and the technician's, and checks
 * what the technician's holds before, during and after the repair is assigned to them. The repair
 * is taken in at a branch chosen for the owner, and each change is synced before the other device
 * is read.
 */
import { expect, it } from 'vitest';
import { workingBranchProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { caseDetailProvider } from '#features/cases/data/detail/case-detail.ts';
import { assignTechnician } from '#features/cases/data/edits/edit-case.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

it('gives a technician the whole of a repair that is theirs to do, in whatever branch, for as long as it is', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  // The order matters: the counter sends its changes first, so the bench can fetch them in the
  // same round.
  const sync = async () => {
    for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  };
  const items = (device: Container) =>
    device.read(appDatabaseProvider).all(sql`SELECT * FROM ${caseItems}`, caseItems);

  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id: newId(), customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const branchId = sampleShop.branches[1].id;
  // Set before the intake, so that the repair belongs to the second branch of the sample shop.
  counter.set(workingBranchProvider, { tenantId: sampleShop.id, userId: sampleStaff.owner.id, branchId });
  await sync();
  const writer = counter.read(syncWriterProvider);
  const { caseId } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  await sync();
  expect(await items(bench)).toEqual([]);

  const give = async (technicianId: string | null) => {
    await writer.transaction(assignTechnician, { caseId, technicianId });
    await sync();
    return (await bench.load(caseDetailProvider(caseId)))?.devices;
  };
  expect(await give(sampleStaff.technician.id)).toMatchObject([{ reportedProblem: 'Écran' }]);
  expect(await give(null)).toBeUndefined();
  // The detail could be missing while rows remain, so the table itself is read: the items have to
  // be gone from the device.
  expect(await items(bench)).toEqual([]);
  for (const device of [counter, bench]) await device.dispose();
});
