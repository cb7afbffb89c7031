/*
 * Runs a sample shop with two branches against one counter device, whose member may work only in
 * the centre, and checks what becomes of money that lies in the east. openShop writes the debts
 * into the server's database, signs the device in and lets it sync, so each test starts with a
 * device that has fetched its share. Tests that later write on the server directly sync again
 * before they read from the device. Balances are compared on the server, while credit, accounts
 * and refundable amounts are read as the device shows them.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { update } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { customerMoneyProvider, owedBy } from '#features/payments/data/case-balance.ts';
import { serverMoneyProvider } from '#features/payments/data/corrections/server-money.ts';
import { customerCreditProvider } from '#features/payments/data/customer-credit.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { casePaymentsProvider } from '#features/payments/data/list-payments.ts';
import { refundableProvider } from '#features/payments/data/refundable.ts';
import { defaultRoles } from '../accounts/new-shop/default-roles.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { credentials, roles } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';

const [centre, east] = sampleShop.branches;
const customerId = newId(1);
const [here, elsewhere] = [newId(2), newId(3)];

/** A customer owes 5,500 DA for an old repair in the east and 2,500 DA in the centre, where the cashier works. */
async function openShop(role = 'cashier', rights: readonly Permission[] = []) {
  const shop = await testShop();
  const { context } = shop;
  const isRole = sql`name = ${role} AND tenant_id = ${sampleShop.id}`;
  // The account is limited to the centre before the device signs in below, so its first sync
  // already runs under that limit. A test may choose another role, but the branch limit stays the
  // same.
  await context.database.run(
    sql`UPDATE ${credentials} SET branch_ids = ${JSON.stringify([centre.id])},
          role_id = (SELECT id FROM ${roles} WHERE ${isRole}) WHERE user_id = ${sampleStaff.cashier.id}`,
  );
  // Only the cashier role gets the extra rights. They are added to its defaults, because the
  // update replaces the whole list.
  const more = JSON.stringify([...defaultRoles.cashier.permissions, ...rights]);
  await context.database.run(update(roles, { permissions: more }, sql`name = 'cashier'`));
  await inShop(context, sampleShop.id, async (writer) => {
    await writer.create(customers, { id: customerId, name: 'Amel' });
    for (const [id, branchId, price] of [
      [elsewhere, east.id, 550_000],
      [here, centre.id, 250_000],
    ] as const) {
      // The debt in the east is the older one. Paying strictly by age would settle it first, so
      // the tests can tell whether the debts that the member saw really take precedence.
      const times = { receivedAt: price === 550_000 ? 1 : 2, statusChangedAt: 1, currency: 'DZD' };
      const names = { reference: `MNT-${price}`, trackingToken: id };
      await writer.create(cases, { ...times, ...names, id, customerId, branchId, status: 'delivered' });
      const device = { caseId: id, caseCycleId: id, itemIndex: 1, labelCode: id, reportedProblem: 'Écran' };
      await writer.create(caseItems, { ...device, decision: 'accepted', agreedPrice: price });
    }
  });
  const counter = shop.newDevice();
  await shop.signIn(counter, 'cashier');
  const sync = (device: Container) => device.read(syncEngineProvider).requestSync();
  await sync(counter);
  // Read from the server's database, because the device does not list the repair in the east among
  // its open cases.
  const balances = async () => {
    const rows = await context.database.all(sql`SELECT * FROM ${cases}`, cases);
    return Object.fromEntries(rows.map(({ id, balance }) => [id, balance]));
  };
  return { context, counter, sync, balances };
}

it('shows and pays all that a customer owes, beginning with what the member sees', async () => {
  const { counter, balances } = await openShop();
  const money = counter.read(serverMoneyProvider);
  const card = { customerId, method: 'card_tpe', listed: [here], reference: '', note: '' } as const;
  const account = () => counter.load(customerMoneyProvider(customerId));

  expect(await account()).toMatchObject({ openCases: [{ caseId: here }], owedElsewhere: 550_000 });
  // Both debts together are 800,000. The listed one comes first although it is newer, so the
  // 250,000 covers it exactly and leaves a share of 0 for the older one.
  await money.takeFromCustomer({ ...card, amount: 250_000 }, newId());
  expect(await balances()).toEqual({ [here]: 0, [elsewhere]: 550_000 });
  expect(await account()).toMatchObject({ openCases: [], owedElsewhere: 550_000 });
  // Nothing is listed any more, but debts that are not listed are still paid, only last. owedBy
  // has to count the 550,000 from elsewhere, or the amount would be 0 and amountIn would refuse
  // it.
  await money.takeFromCustomer({ ...card, listed: [], amount: owedBy(await account()) }, newId());
  expect(await balances()).toEqual({ [here]: 0, [elsewhere]: 0 });
  expect(await account()).toMatchObject({ owedElsewhere: 0, credit: 0 });
  await counter.dispose();
});

it('writes off no debt that the member was not shown', async () => {
  const { counter, balances } = await openShop('admin');
  // The amount matches the listed repair alone. If the server wrote off all that the customer
  // owes, the 550,000 in the east would vanish too.
  const seen = { amount: 250_000, listed: [here] };
  await counter.read(serverMoneyProvider).writeOffAll(customerId, 'Client parti', newId(), seen);
  expect(await balances()).toEqual({ [here]: 0, [elsewhere]: 550_000 });
  await counter.dispose();
});

it('offers no credit that was spent in another branch', async () => {
  const { counter, context, sync } = await openShop();
  const paid = { customerId, currency: 'DZD', receivedAt: 1 } as const;
  const deposit = { ...paid, branchId: centre.id, number: '1', method: 'cash', type: 'deposit' } as const;
  // Credit is spent by a payment with the method customer_credit. This one belongs to the east,
  // yet the device must subtract it: 5000 - 3000 leaves 2000.
  const spent = {
    ...paid,
    branchId: east.id,
    number: '2',
    method: 'customer_credit',
    type: 'partial',
  } as const;
  await inShop(context, sampleShop.id, async (writer) => {
    await writer.create(payments, { ...deposit, amount: 5000 });
    await writer.create(payments, { ...spent, amount: 3000 });
  });
  await sync(counter);
  expect(await counter.load(customerCreditProvider(customerId))).toBe(2000);
  await counter.dispose();
});

it('knows what was paid in another branch for a repair of this one, but leaves it to that branch', async () => {
  // The right to delete payments is granted, so that the refusal below can come only from the
  // branch and not from a missing permission.
  const { counter, context, sync } = await openShop('cashier', ['payments.delete']);
  const id = newId();
  await inShop(context, sampleShop.id, async (writer) => {
    const paid = { customerId, branchId: east.id, currency: 'DZD', receivedAt: context.now() } as const;
    const payment = { ...paid, id, number: '1', method: 'cash', type: 'partial', amount: 100_000 } as const;
    await writer.create(payments, payment);
    // The share carries the branch of the payment, not that of the repair, which is in the centre.
    // The device must receive both rows nevertheless.
    await writer.create(paymentAllocations, {
      paymentId: id,
      caseId: here,
      amount: 100_000,
      branchId: east.id,
    });
  });
  await sync(counter);
  expect(await counter.load(casePaymentsProvider(here))).toMatchObject([{ id, amount: 100_000 }]);
  expect(await counter.load(refundableProvider(here))).toBe(100_000);
  // The device accepts the deletion locally. The server judges it during the next sync, and its
  // refusal stays with the operation in the outbox, where the test looks for it.
  await counter.read(syncWriterProvider).transaction(deletePayment, { id, reason: 'Erreur' });
  await sync(counter);
  const refused = sql`SELECT * FROM ${outboxOps} WHERE entity_id = ${id}`;
  expect(await counter.read(appDatabaseProvider).first(refused, outboxOps)).toMatchObject({
    errorCode: 'branch_not_allowed',
  });
  await counter.dispose();
});
