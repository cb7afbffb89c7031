/*
 * Checks who can read a repair, with a server and its devices in one test shop. Each test signs in
 * as the owner, saves an intake on that device and syncs it, because the calls under test are
 * answered from the server's rows. Then it changes the repair directly in the server's database,
 * either its technician or its branch, and asks again to see the answer change.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { update } from '#core/db/write.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { caseReadersProvider } from '#features/cases/data/notes/case-readers.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { roles } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';

it('answers who sees only their own repairs nothing of another, whatever they ask', async () => {
  const shop = await testShop();
  const { database } = shop.context;
  const permissions = JSON.stringify(['cases.view_assigned', 'cases.view_secrets']);
  // Replaces the whole list of the role's permissions. Without `cases.view_all`, a technician can
  // see a repair only while it is assigned to them, which is what makes the first round below
  // fail.
  await database.run(update(roles, { permissions }, sql`name = 'technician'`));
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const id = newId();
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const { itemIds } = await counter
    .read(syncWriterProvider)
    .transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  // The intake is saved on the device first. Without this sync the server would have no repair to
  // attach the secret to.
  await counter.read(syncEngineProvider).requestSync();
  const secret = `/api/v1/cases/${id}/items/${itemIds[0]}/secret`;
  const body = { type: 'pin', value: '2580' };
  await counter.read(apiClientProvider).call({ method: 'PUT', path: secret, body });

  const api = bench.read(apiClientProvider);
  const message = { event: 'ready_for_pickup', channel: 'sms', locale: 'fr' };
  // `allSettled` lets each of the three calls give its own result; with `Promise.all` the first
  // refusal would hide the others.
  const answers = async () => {
    const asked = await Promise.allSettled([
      api.call({ path: `/api/v1/cases/${id}/timeline` }),
      api.call({ path: secret }),
      api.call({ method: 'POST', path: `/api/v1/cases/${id}/messages/prepare`, body: message }),
    ]);
    return asked.map((answer) => (answer.status === 'fulfilled' ? 'told' : answer.reason.status));
  };
  // A repair that exists but is not theirs gives 404, the same as one that does not exist, so the
  // status does not reveal it.
  expect(await answers()).toEqual([404, 404, 404]);
  // The second device does not sync after this. The same calls succeed because the right is worked
  // out from the server's row at each call.
  await database.run(update(cases, { technicianId: sampleStaff.technician.id }, sql`id = ${id}`));
  expect(await answers()).toEqual(['told', 'told', 'told']);
});

it('names who may see a repair, so that nobody else is mentioned in its notes', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const id = newId();
  const customer = { name: 'Amel', phone: '+213555123456' };
  const intake = { id, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  await counter
    .read(syncWriterProvider)
    .transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  await counter.read(syncEngineProvider).requestSync();
  const [here, elsewhere] = sampleShop.branches;
  const readersIn = async (branchId: string) => {
    await shop.context.database.run(update(cases, { branchId }, sql`id = ${id}`));
    // The answer for the previous branch may still be held by the provider, so it is dropped
    // before loading again.
    counter.refresh(caseReadersProvider(id));
    return counter.load(caseReadersProvider(id));
  };
  const { owner, technician } = sampleStaff;
  expect(await readersIn(here.id)).toEqual(expect.arrayContaining([owner.id, technician.id]));
  // Only the branch has changed. The owner still sees the repair there, while the technician drops
  // out.
  const others = await readersIn(elsewhere.id);
  expect(others).toContain(owner.id);
  expect(others).not.toContain(technician.id);
});
