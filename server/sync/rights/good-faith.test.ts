/*
 * Checks from the outside that the server judges changes by the rights that a device knew when
 * they were made. Most tests prepare roles or repairs directly in the server's database, let a
 * device record work through its sync writer, and then change the rights or the member signed in.
 * `refusedOn` then syncs and reports what the outbox holds as troubled, so an empty list means
 * that nothing was turned down. Other cases cover devices that are recognised again, restored from
 * a backup or passed on to another member.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { deviceDescriptorProvider } from '#core/auth/device-descriptor.ts';
import { syncSessionProvider, workingBranchProvider } from '#core/auth/session.ts';
import { localBackupProvider } from '#core/backup/local-backup.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { payments } from '#core/db/tables/payments.ts';
import { update } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { issueResolverProvider } from '#core/sync/issues/issue-resolver.ts';
import { troubledStates } from '#core/sync/outbox.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { dayOf } from '#core/time/day.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { credentials, deviceMembers, roles } from '../../store/server-tables.ts';
import { type TestShop, testShop } from '../../testing/test-shop.ts';

// Changes that members made within the rights their device knew are accepted, even if these rights have changed since.

const [{ id: centre }, { id: east }] = sampleShop.branches;
const taxi = { category: 'transport', amount: 500, currency: 'DZD', method: 'cash', spentAt: 1 } as const;

const sync = (device: Container) => device.read(syncEngineProvider).requestSync();

/**
 * Syncs before it looks, so changes to rights must be made before the call if they are to affect
 * the outcome. It reads the device's own outbox rather than the server's answer, which also shows
 * refusals left over from earlier syncs.
 */
async function refusedOn(device: Container): Promise<unknown[]> {
  await sync(device);
  const troubled = sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates}`;
  const refused = await device.read(appDatabaseProvider).all(troubled, outboxOps);
  return refused.map(({ entity, op, errorCode }) => [entity, op, errorCode]);
}

/** Changes the cashier's role or rights on the server. */
function changeCashier(shop: TestShop, role: string, branchIds: readonly string[]) {
  const isRole = sql`name = ${role} AND tenant_id = ${sampleShop.id}`;
  return shop.context.database.run(
    sql`UPDATE ${credentials} SET branch_ids = ${JSON.stringify(branchIds)},
          role_id = (SELECT id FROM ${roles} WHERE ${isRole}) WHERE user_id = ${sampleStaff.cashier.id}`,
  );
}

/** An unpaid repair that is ready to be collected. */
function addRepair(shop: TestShop, values: Partial<Row<typeof cases>>): Promise<string> {
  // The rows are created in the order in which they need each other's ids: customer, case, cycle,
  // device. `values` is spread last, so a caller can set the branch or technician and also
  // override the defaults.
  return inShop(shop.context, sampleShop.id, async (writer) => {
    const customerId = await writer.create(customers, { name: 'Amel' });
    const intake = { reference: 'MNT-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1 };
    const standing = { status: 'ready_for_pickup', currency: 'DZD' } as const;
    const caseId = await writer.create(cases, { ...intake, ...standing, customerId, ...values });
    const caseCycleId = await writer.create(caseCycles, { caseId, number: 1, openedAt: 1 });
    const device = { itemIndex: 1, labelCode: 'MNT-1-1', reportedProblem: 'Écran cassé' };
    await writer.create(caseItems, { ...device, caseId, caseCycleId });
    return caseId;
  });
}

it('takes a sale and a hand-over that were allowed when they were made', async () => {
  const shop = await testShop();
  // Set before the sign-in, so that these are the rights the device starts out with. The sync
  // below then brings it the repair that it is to hand over.
  await changeCashier(shop, 'receptionist', [centre]);
  const caseId = await addRepair(shop, { branchId: centre });
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  await sync(counter);
  const writer = counter.read(syncWriterProvider);
  const tenders = [{ method: 'card_tpe', amount: 900 }] as const;
  // The discount is in basis points: 1000 of them are 10%, which takes 100 off the price of 1000
  // and leaves the 900 paid by card.
  const sale = someSale({ id: newId(), lines: [{ unitPrice: 1000 }], discountPercentBp: 1000, tenders });

  await writer.transaction(recordSale, sale);
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today: dayOf(shop.context.now()) });
  // From here on, each permission used above is withdrawn before the sync: the discount, the
  // branch and leaving debts. The server still holds the earlier values for this device as rights.
  // The highest discount is the maximum of the old and the new one, so a limit of 0 does not yet
  // affect the 10%.
  await shop.context.database.run(update(roles, { maxDiscountPercent: 0 }, sql`name = 'receptionist'`));
  await changeCashier(shop, 'receptionist', [east]);
  await inShop(shop.context, sampleShop.id, (writer) =>
    changeSettings(writer, 'cases', { 'cases.close_with_debt_restricted': true }),
  );
  expect(await refusedOn(counter)).toEqual([]);
  await counter.dispose();
});

it('takes what was booked in a branch by somebody who was moved before the server noted where they worked', async () => {
  const shop = await testShop();
  await changeCashier(shop, 'cashier', [centre]);
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  await counter.read(syncWriterProvider).create(expenses, taxi);
  // Empties the noted rights, as in records that do not say where somebody worked. `noteRights`
  // finds no entry starting with `in:` and assumes all branches. The move to the east then makes
  // that a lost right, which counts for one more day, so the expense from the centre passes.
  await shop.context.database.run(update(deviceMembers, { rights: '{}' }, sql`1`));
  await changeCashier(shop, 'cashier', [east]);
  expect(await refusedOn(counter)).toEqual([]);
  await counter.dispose();
});

it('takes what administrators book in a branch that they could choose, and leaves it with them', async () => {
  const shop = await testShop();
  await changeCashier(shop, 'admin', [centre]);
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  await sync(counter);
  expect((await counter.load(workableBranchesProvider)).map(({ id }) => id)).toContain(east);
  // Switches the branch on the device alone, while the member stays assigned to the centre on the
  // server. It needs the session from the sign-in above, whose other values are kept.
  counter.set(workingBranchProvider, { ...counter.read(syncSessionProvider)!, branchId: east });
  await counter.read(syncWriterProvider).create(expenses, taxi);
  expect(await refusedOn(counter)).toEqual([]);
  // Reads the device's copy after the sync, because a row outside the assigned branch must be
  // neither refused nor removed from the device.
  const kept = await counter.read(appDatabaseProvider).all(sql`SELECT * FROM ${expenses}`, expenses);
  expect(kept).toMatchObject([{ branchId: east }]);
  await counter.dispose();
});

it('lets a technician take back a payment for a repair of another branch that was given to them', async () => {
  const shop = await testShop();
  // The technician may see assigned repairs only, so access to the one in the east rests on
  // `technicianId` and not on a branch.
  const rights = ['cases.view_assigned', 'payments.create', 'payments.delete', 'payments.view'];
  await shop.context.database.run(
    update(roles, { permissions: JSON.stringify(rights) }, sql`name = 'technician'`),
  );
  const caseId = await addRepair(shop, { branchId: east, technicianId: sampleStaff.technician.id });
  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  await sync(bench);
  const id = newId();
  const writer = bench.read(syncWriterProvider);
  const payment = { id, caseId, amount: 900, method: 'card_tpe', type: 'partial' } as const;
  await writer.transaction(recordCasePayment, payment);
  await writer.transaction(deletePayment, { id, reason: 'Erreur' });
  expect(await refusedOn(bench)).toEqual([]);
  // Deleting marks the row and does not remove it, so the server must still have the payment, now
  // with a time of deletion.
  expect(await shop.context.database.first(sql`SELECT * FROM ${payments}`, payments)).toMatchObject({
    deletedAt: expect.any(Number),
  });
  await bench.dispose();
});

it('knows a device again whose app made its key only after an update', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  // Drops the key from the descriptor and keeps the rest, including the id. The login is then sent
  // by a direct API call, since the usual sign-in would not leave the key out.
  const { key: _, ...device } = await counter.read(deviceDescriptorProvider)();
  const { phone, password } = sampleStaff.cashier;
  const body = { phone, password, device };
  await counter.read(apiClientProvider).call({ method: 'POST', path: '/api/v1/auth/login', body });
  // A different member signs in this time, so the same id shows that the device itself was
  // recognised and not the person.
  expect((await shop.signIn(counter, 'technician')).device.id).toBe(device.id);
  await counter.dispose();
});

it('takes the work of a lost device from whoever took over from the owner that brought it back', async () => {
  const shop = await testShop();
  const [lost, next] = [shop.newDevice(), shop.newDevice()];
  await changeCashier(shop, 'receptionist', []);
  await shop.signIn(lost, 'cashier');
  await lost.read(syncWriterProvider).create(customers, { name: 'Amel' });
  // The backup is made with the owner signed in, but it has to carry the customer that the cashier
  // created.
  await shop.signIn(lost, 'owner');
  const file = await lost.read(localBackupProvider).createEncryptedBackup('brise-marine');
  await lost.dispose();

  await shop.signIn(next, 'owner');
  await next.read(localBackupProvider).restore(file, 'brise-marine');
  // The technician is neither the author of the restored work nor the one who restored it, and the
  // cashier has never signed in on this device. The sync must still deliver the customer.
  await shop.signIn(next, 'technician');
  expect(await refusedOn(next)).toEqual([]);
  await next.dispose();
});

it('takes what was refused to one member once another tries it again who may do it', async () => {
  const shop = await testShop();
  const counter = shop.changedDevice();
  await shop.signIn(counter, 'cashier');
  const customerId = await inShop(shop.context, sampleShop.id, (writer) =>
    writer.create(customers, { name: 'Amel' }),
  );
  await sync(counter);
  // The device records the sale without objection, so the refusal expected below comes from the
  // server. The customer was synced beforehand, which leaves the right to sell as the reason.
  await counter.read(syncWriterProvider).transaction(recordSale, someSale({ id: newId(), customerId }));
  expect(await refusedOn(counter)).toContainEqual(['sales', 'create', 'permission_denied']);

  await shop.signIn(counter, 'owner');
  const sale = sql`SELECT * FROM ${outboxOps} WHERE entity = 'sales'`;
  const refused = await counter.read(appDatabaseProvider).first(sale, outboxOps);
  // The refused operation stays in the outbox when the device changes hands. The retry puts this
  // same operation forward again under the owner, and the sync in the next line must clear the
  // list.
  expect(await counter.read(issueResolverProvider)(refused!, 'retry')).toBe(true);
  expect(await refusedOn(counter)).toEqual([]);
  await counter.dispose();
});
