/*
 * Runs `saveIntake` in real transactions on a test database and reads the tables back. One
 * complete intake serves as the base, and each test changes only the parts it is about. Besides
 * the stored rows, the tests look at the outbox, which holds what the server will be told.
 * `written` counts customers, repairs and payments, to show that a failed save left nothing and a
 * repeated one added nothing.
 */
import { beforeEach, expect, it } from 'vitest';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { integer } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { payments } from '#core/db/tables/payments.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import { actionsOf } from '#core/sync/push/choose-batch.ts';
import { writeState } from '#core/sync/sync-state.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { CashRegisterClosed } from '#features/cash-register/data/index.ts';
import { type IntakeSubmission, saveIntake } from './save-intake.ts';

/**
 * The writer's clock is fixed to this moment, so stored times can be compared exactly.
 */
const now = Date.UTC(2026, 2, 31, 9);
const phone = '+213555123456';
/**
 * The second device has only a problem, which covers the null side of the optional columns.
 */
const intake: IntakeSubmission = {
  id: 'case',
  customer: { name: ' Zoé Benali ', phone, secondPhone: '+21321234567' },
  devices: [
    {
      brand: 'Samsung ',
      problem: 'Écran cassé',
      checks: { wifi: 'ok', touch: 'fail' },
      secret: { type: 'pin', value: new LockSecretValue('2580') },
    },
    { problem: 'Batterie' },
  ],
  priority: 'urgent',
  consentAccepted: true,
  deposit: { amount: 50_000, method: 'cash' },
};

let db: Database;
let writer: SyncWriter;
/**
 * The merge is shallow: a changed customer or deposit replaces the whole object. The id stays the
 * same unless a test changes it, so calling this twice repeats one intake.
 */
const save = (change: Partial<IntakeSubmission> = {}) =>
  writer.transaction(saveIntake, { ...intake, ...change }, { currency: 'DZD', isOffline: true });
const written = () =>
  db.first(
    sql`SELECT (SELECT count(*) FROM ${customers}) AS customers, (SELECT count(*) FROM ${cases}) AS cases,
          (SELECT count(*) FROM ${payments}) AS payments`,
    { customers: integer(), cases: integer(), payments: integer() },
  );

beforeEach(() => {
  ({ db, writer } = testWriter({ now }));
});

it('saves a new customer, the repair, its devices with their codes, and the deposit', async () => {
  const { caseId, itemIds } = await save();
  const customer = await db.first(sql`SELECT * FROM ${customers}`, customers);
  // The counts start from zero for a new customer. The paid total already includes the deposit,
  // which is recorded last in the same transaction.
  expect(customer).toMatchObject({
    name: 'Zoé Benali',
    searchName: 'zoe benali',
    primaryPhone: phone,
    openCasesCount: 1,
    lastVisitAt: now,
    totalPaidCache: 50_000,
  });
  // Nothing is billed yet, so the deposit of 50000 leaves a balance of -50000.
  expect(await db.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({
    id: 'case',
    reference: 'MNT-00-000001',
    customerId: customer?.id,
    priority: 'urgent',

    consentAcceptedAt: now,
    promisedAt: null,
    createdOffline: true,
    paidTotal: 50_000,
    balance: -50_000,
  });
  const items = await db.all(sql`SELECT * FROM ${caseItems} ORDER BY item_index`, caseItems);
  expect(items.map(({ id }) => id)).toEqual(itemIds);
  // The checks are stored as text with sorted keys, although the intake names wifi first. Label
  // codes are the reference plus the device's place, counted from 1.
  expect(items).toMatchObject([
    { labelCode: 'MNT-00-000001-1', brand: 'Samsung', checksIntake: '{"touch":"fail","wifi":"ok"}' },
    { labelCode: 'MNT-00-000001-2', brand: null, checksIntake: null },
  ]);
  const secrets = await db.all(sql`SELECT * FROM ${pendingItemSecrets}`, pendingItemSecrets);
  // Only the first device brought a code, so exactly one secret is expected.
  expect(secrets).toMatchObject([{ caseItemId: itemIds[0], caseId, secretType: 'pin' }]);
  expect(secrets[0]?.secretValue.reveal()).toBe('2580');
});

it('tells the server of the deposit apart, so that the repair stands if it is refused', async () => {
  await save();
  const operations = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  // The inner lists are the actions. The new customer has two numbers and the repair two devices,
  // hence the repeated names. The payment forms a second action because it is recorded through
  // `asOwnAction`.
  expect(actionsOf(operations).map((action) => action.map(({ entity }) => entity))).toEqual([
    ['customers', 'customer_phones', 'customer_phones', 'cases', 'case_cycles', 'case_items', 'case_items'],
    ['payments', 'payment_allocations'],
  ]);
});

it('makes one repair of an intake that is saved again', async () => {
  // Both saves are started before either is awaited. Whichever comes second finds the repair by
  // its id and returns the stored item ids in device order, so the results are equal.
  const [first, second] = await Promise.all([save(), save()]);
  expect(second).toEqual(first);
  expect(await written()).toEqual({ customers: 1, cases: 1, payments: 1 });
});

it('keeps what a sample customer brings on this device', async () => {
  // Created as server data, this customer leaves no operation in the outbox. The empty outbox
  // expected below depends on that.
  const id = await writer.transaction((tx) => tx.asServerData().create(customers, { name: 'Exemple' }));
  // This list is what marks the customer as a sample; the repair then takes over the mark.
  await writeState(db, 'onboarding.sample_ids', JSON.stringify({ customers: [id] }));
  await save({ customer: { id } });
  expect(await db.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({
    isDemo: true,
    paidTotal: 50_000,
  });
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual([]);
  // Codes are skipped for samples, although the first device has one.
  expect(await db.all(sql`SELECT * FROM ${pendingItemSecrets}`, pendingItemSecrets)).toEqual([]);
});

it('takes nothing in for a customer who was anonymised meanwhile', async () => {
  await db.run(someRow(customers, { id: 'forgotten', name: '—', anonymizedAt: 1 }));
  await expect(save({ customer: { id: 'forgotten' } })).rejects.toThrow(RowMissing);
  // The one customer counted is the anonymised row itself. The customer is looked up before the
  // repair is created.
  expect(await written()).toEqual({ customers: 1, cases: 0, payments: 0 });
});

it("writes nothing when the number is somebody else's", async () => {
  await save();
  const other = save({ id: 'other', customer: { name: 'Karim', phone } });
  // The error names the owner of the number, so the caller can tell whose it is.
  await expect(other).rejects.toMatchObject({ owner: { name: 'Zoé Benali' } });
  // These are the rows of the first save alone.
  expect(await written()).toEqual({ customers: 1, cases: 1, payments: 1 });
});

it('writes nothing when the register is closed to the deposit', async () => {
  // With this setting cash needs an open session, and the test has opened none.
  const values = JSON.stringify({ 'cash.require_open_session': true });
  await db.run(someRow(tenantSettings, { id: 'cash', values }));
  await expect(save()).rejects.toThrow(CashRegisterClosed);
  // The deposit comes last, after the customer, the repair and the devices. The zeros show that
  // its failure undoes those as well.
  expect(await written()).toEqual({ customers: 0, cases: 0, payments: 0 });
  // The same intake can be saved after the failure. A card payment needs no cash session and is
  // stored without one.
  await save({ deposit: { amount: 50_000, method: 'card_tpe' } });
  expect(await db.first(sql`SELECT * FROM ${payments}`, payments)).toMatchObject({ cashSessionId: null });
});
