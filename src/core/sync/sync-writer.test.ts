/*
 * Tests the sync writer against a real test database: what a write does to the row, and which
 * operation it leaves in the outbox for the server. Each test gets a fresh database and writer
 * from `beforeEach`. The writer asks for session, offline state and time through functions, so a
 * test changes the variables below to sign in somebody else or lose the server halfway. Most tests
 * then compare `queued()` with the expected operations, and some set outbox columns by SQL to act
 * out what a push would have done.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { SyncSession } from '#core/auth/session.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { SyncClock } from './sync-clock.ts';
import { writeState } from './sync-state.ts';
import { createSyncWriter, type SyncWriter } from './sync-writer.ts';

let db: Database;
let writer: SyncWriter;
let offline: boolean;
let session: SyncSession | undefined;
let now: number;

beforeEach(() => {
  db = testDatabase();
  offline = false;
  session = { tenantId: 'shop', userId: 'amel', branchId: 'alger' };
  // A fixed time, so that `updatedAt` and `deletedAt` can be compared exactly.
  now = Date.UTC(2026, 2, 1);
  writer = createSyncWriter({
    database: db,
    clock: new SyncClock(() => now),
    session: () => session,
    deviceId: async () => 'device',
    deviceCode: () => undefined,
    isOfflineSession: () => offline,
  });
});

/**
 * The outbox in the order of queueing, each operation as op, entity, changes and meta. The last
 * two are stored as JSON text and parsed here; a meta of null stays null.
 */
async function queued() {
  const operations = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  return operations.map(({ op, entity, changes, meta }) => [
    op,
    entity,
    JSON.parse(changes),
    meta && JSON.parse(meta),
  ]);
}

/**
 * Chosen to show the differences between row and wire: `tags` is JSON text in the row but a list
 * for the server, `isVip` becomes `is_vip`, and `lastVisitAt` is computed by the server and so is
 * not sent.
 */
const customer = { name: 'Amel', tags: '["vip"]', lastVisitAt: 5, isVip: true };

it('writes the row and queues the same for the server, without what the server computes', async () => {
  const id = await writer.create(customers, customer);
  const row = await db.first(sql`SELECT * FROM ${customers}`, customers);
  expect(row).toMatchObject({
    id,
    tenantId: 'shop',
    branchId: 'alger',
    createdBy: 'amel',
    updatedAt: now,
    originDeviceId: 'device',
    localDirty: true,
    lastVisitAt: 5,
  });
  // `toEqual` is strict here: a further field in the changes, such as `last_visit_at` or
  // `created_by`, would fail the test.
  expect(await queued()).toEqual([
    ['create', 'customers', { branch_id: 'alger', name: 'Amel', tags: ['vip'], is_vip: true }, null],
  ]);
});

it('folds the edits of one person into one operation until the server is asked', async () => {
  const id = await writer.create(customers, customer);
  await writer.update(customers, id, { name: 'Amel B.' });
  await writer.update(customers, id, { notes: null });
  await writer.update(customers, id, { balanceCache: 700 });
  // Creation and edits are still one `create`, with the later name in place of the first.
  // `toMatchObject` lets the customer's other fields be there too.
  expect(await queued()).toMatchObject([['create', 'customers', { name: 'Amel B.', notes: null }, null]]);
  // Marks the operation as tried once. The server may have seen it by now, so later edits must not
  // be folded into it.
  await db.run(sql`UPDATE ${outboxOps} SET attempts = 1`);
  await writer.update(customers, id, { notes: 'a' });
  offline = true;
  // Same person and an untried operation, but made offline. The mark in the meta belongs to the
  // whole operation, so this edit needs one of its own.
  await writer.update(customers, id, { notes: 'b' });
  session = { tenantId: 'shop', userId: 'karim', branchId: undefined };
  // Both this edit and the one before are offline and untried. Only the person differs, and that
  // is enough to keep them apart.
  await writer.update(customers, id, { notes: 'c' });
  expect((await queued()).slice(1)).toEqual([
    ['update', 'customers', { notes: 'a' }, null],
    ['update', 'customers', { notes: 'b' }, { offline: true }],
    ['update', 'customers', { notes: 'c' }, { offline: true }],
  ]);
});

it("tells by itself what somebody changed after a colleague's change had come in", async () => {
  // Created as server data, so nothing is queued and the first edit starts an `update` of its own.
  const id = await writer.transaction((tx) => tx.asServerData().create(customers, customer));
  await writer.update(customers, id, { notes: 'a' });
  // Acts as a pull that brought a colleague's change. The first edit was based on version 0, so an
  // edit based on 7 cannot join it; the third edit is based on 7 as well and joins the second.
  await db.run(sql`UPDATE ${customers} SET sync_version = 7`);
  await writer.update(customers, id, { name: 'Amel B.' });
  await writer.update(customers, id, { city: 'Oran' });
  expect(await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps)).toMatchObject([
    { baseVersion: 0, changes: '{"notes":"a"}' },
    { baseVersion: 7, changes: '{"name":"Amel B.","city":"Oran"}' },
  ]);
});

it('keeps an edit behind the creation of a row that it points to', async () => {
  const id = await writer.create(parts, { name: 'Écran', sellPrice: 1 });
  const supplierId = await writer.create(customers, customer);
  // The creation of the part is untried and could take this edit. But it stands before that of the
  // customer, and the server would then get a pointer to a row that it does not know yet. So the
  // edit is queued last, on its own.
  await writer.update(parts, id, { supplierId });
  expect((await queued()).map(([op, entity]) => `${op} ${entity}`)).toEqual([
    'create parts',
    'create customers',
    'update parts',
  ]);
});

it('keeps every later change of a row behind its creation', async () => {
  const id = await writer.create(customers, customer);
  // A tried creation takes no more edits and cannot be taken back, so both the update and the
  // deletion have to be queued.
  await db.run(sql`UPDATE ${outboxOps} SET attempts = 1`);
  await writer.update(customers, id, { notes: 'a' });
  await writer.delete(customers, id);
  // The deletion depends on the creation as the update does, and not on the update before it.
  const [creation, ...later] = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  expect(later.map(({ op, dependsOn }) => [op, dependsOn])).toEqual([
    ['update', creation?.opId],
    ['delete', creation?.opId],
  ]);
});

it('lets cash reach the server whatever becomes of the opening of the cash register', async () => {
  const opening = { number: '', openedBy: 'amel', openedAt: now, openingFloat: 0, currency: 'DZD' };
  const cashSessionId = await writer.create(cashSessions, opening);
  const cash = { category: 'rent', amount: 100, currency: 'DZD', method: 'cash', spentAt: now } as const;
  await writer.create(expenses, { ...cash, cashSessionId });
  // The expense points to an opening that is still in the outbox, yet no parent is recorded for
  // it. A refused opening therefore does not hold the cash back.
  expect(await db.all(sql`SELECT * FROM ${outboxOpParents}`, outboxOpParents)).toEqual([]);
});

it('makes a change of a device an action of its own', async () => {
  const device = { caseId: 'c', caseCycleId: 'c', itemIndex: 1, labelCode: 'a', reportedProblem: 'b' };
  const id = await writer.transaction((tx) => tx.asServerData().create(caseItems, device));
  await writer.update(caseItems, id, { brand: 'c' });
  // A single update outside any explicit transaction has a group all the same.
  expect((await db.first(sql`SELECT * FROM ${outboxOps}`, outboxOps))?.groupId).toBeTruthy();
});

it('groups what a transaction writes, and ties a new row to the unsent ones it points to', async () => {
  await writer.transaction(async (tx) => {
    const customerId = await tx.create(customers, customer);
    await tx.create(customerPhones, {
      customerId,
      phone: '+213555000000',
      phoneDigits: '213555000000',
      nationalDigits: '555000000',
    });
  });
  const [first, second] = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  // Checked first, because two missing group ids would be equal as well and the next line would
  // prove nothing.
  expect(first?.groupId).toBeTruthy();
  expect(second?.groupId).toBe(first?.groupId);
  // The phone points to a customer whose creation is unsent, so it has to wait for that operation.
  expect(second?.dependsOn).toBe(first?.opId);
});

describe('a deletion', () => {
  it('takes back what the server never saw', async () => {
    const id = await writer.create(customers, customer);
    await writer.update(customers, id, { notes: 'a' });
    // The creation is untried and nothing else needs it. The operation, with the edit folded into
    // it, disappears from the outbox, and the row is really gone, not just marked as deleted.
    await writer.delete(customers, id);
    expect(await queued()).toEqual([]);
    expect(await db.all(sql`SELECT * FROM ${customers}`, customers)).toEqual([]);
  });

  it('is told to the server when other unsent rows build on the deleted one', async () => {
    const customerId = await writer.create(customers, customer);
    // The phone's creation builds on the customer's, so that one can no longer be dropped without
    // leaving the phone pointing to nothing.
    await writer.create(customerPhones, { customerId, phone: '1', phoneDigits: '1', nationalDigits: '1' });
    await writer.delete(customers, customerId, { reason: 'twice' });
    // The reason given by the caller travels as meta. The changes of a deletion stay empty, and
    // the row remains with `deletedAt` set.
    expect((await queued()).at(-1)).toEqual(['delete', 'customers', {}, { reason: 'twice' }]);
    expect((await db.first(sql`SELECT * FROM ${customers}`, customers))?.deletedAt).toBe(now);
  });

  it('can leave the row, voided', async () => {
    const expense = { category: 'rent', amount: 100, currency: 'DZD', method: 'cash', spentAt: 1 } as const;
    const id = await writer.create(expenses, expense);
    // `rowChanges` go to the local row in place of the deletion mark; the server gets only the
    // meta. Although the creation is unsent, as in the first test of this group, row and operation
    // are kept.
    await writer.delete(expenses, id, { rowChanges: { voidedAt: 9 }, meta: { void: { reason: 'typo' } } });
    expect(await db.first(sql`SELECT * FROM ${expenses}`, expenses)).toMatchObject({
      voidedAt: 9,
      deletedAt: null,
    });
    expect((await queued()).at(-1)).toEqual(['delete', 'expenses', {}, { void: { reason: 'typo' } }]);
  });
});

it('moves a status with where it came from', async () => {
  const device = { reference: 'OCC-1', purchasePrice: 1, currency: 'DZD', purchasedAt: 1 };
  const id = await writer.create(usedDevices, device);
  // No status was given at creation, so `from` is the one that the new row got by itself. The
  // writer adds it to the caller's meta. The move is an operation of its own, even though the
  // creation is still unsent.
  await writer.transition(usedDevices, id, 'sold', { meta: { note: 'x' } });
  expect((await queued()).at(-1)).toEqual([
    'transition',
    'used_devices',
    { status: 'sold' },
    { from: 'in_stock', note: 'x' },
  ]);
});

it('writes rows that the server knows already without telling it', async () => {
  await writer.transaction(async (tx) => {
    const local = tx.asServerData();
    const id = await local.create(customers, customer);
    await local.update(customers, id, { notes: 'a' });
    const other = await local.create(customers, customer);
    await local.delete(customers, other);
  });
  // `asServerData` leaves neither operations nor a dirty mark. The deleted row is gone from the
  // table: `toMatchObject` compares the length of lists, so just one customer may be left.
  expect(await queued()).toEqual([]);
  expect(await db.all(sql`SELECT * FROM ${customers}`, customers)).toMatchObject([
    { notes: 'a', localDirty: false },
  ]);
});

it('keeps what belongs to the sample on the device, whoever writes it', async () => {
  const repair = { reference: 'EX-1', status: 'pending', currency: 'DZD', trackingToken: 't' } as const;
  await writer.transaction(async (tx) => {
    const times = { receivedAt: tx.now, statusChangedAt: tx.now };
    const samples = tx.asServerData();
    const customerId = await samples.create(customers, customer);
    // The sample is known by two marks: the case has `isDemo`, while the customer is listed under
    // `onboarding.sample_ids`. Both ways are tried below.
    const caseId = await samples.create(cases, { ...repair, ...times, customerId, isDemo: true });
    // Stored before the phone is created, since the writer has to find the customer in this list
    // to know that the phone belongs to the sample.
    await writeState(tx, 'onboarding.sample_ids', JSON.stringify({ customers: [customerId] }));

    // From here on the writes go through `tx` and not `samples`. They stay on the device because
    // of the rows that they belong to, not because of how they are made.
    await tx.create(caseNotes, { caseId, body: 'À essayer' });
    const phone = { phone: '+213555000001', phoneDigits: '213555000001', nationalDigits: '555000001' };
    const phoneId = await tx.create(customerPhones, { ...phone, customerId });
    await tx.update(customerPhones, phoneId, { label: 'mobile' });
    await tx.transition(cases, caseId, 'inspected');
  });
  expect(await queued()).toEqual([]);
  // Selects the cases that did not move or are marked as unsent. An empty result proves both at
  // once.
  const waiting = sql`SELECT * FROM ${cases} WHERE status <> 'inspected' OR _local_dirty`;
  expect(await db.all(waiting, cases)).toEqual([]);
});

// Each entry is a function, because the table is built before `beforeEach` has made a writer. The
// `as never` casts get past the types, so that the checks at run time are reached. The rows 'p'
// and 'u' do not exist either, yet the message names the table or column rule: those are checked
// before the row is looked up.
it.each([
  [
    () => writer.create(caseStatusHistory, {} as never),
    'case_status_history is pulled only; it is never written',
  ],
  [() => writer.update(payments, 'p', { note: '' }), 'payments does not accept update operations'],
  [
    () => writer.create(customers, { ...customer, tenantId: 'x' } as never),
    'tenantId: not a writable column of customers',
  ],
  [() => writer.update(usedDevices, 'u', { status: 'sold' }), 'status: change it with transition'],
  [
    () => writer.update(customerPhones, 'p', { phone: '+213555000001' }),
    'phone: fixed since its row of customer_phones was made',
  ],
  [() => writer.update(customers, 'other', { notes: '' }), 'customers other not found in this shop'],
  [() => writer.recordPushOnly('cases', 'c', {}), 'cases: not a push-only entity'],
])('refuses what may not be written: %#', async (write, message) => {
  await expect(write()).rejects.toThrow(message);
  // A refused write must leave no operation behind.
  expect(await queued()).toEqual([]);
});

it('lets a table without transitions change its status as any other column', async () => {
  const id = await writer.create(inventoryCounts, { startedAt: 1 });
  // The same kind of edit is refused for `usedDevices`, whose status moves by `transition`. Here
  // it is an ordinary column and folds into the unsent creation.
  await writer.update(inventoryCounts, id, { status: 'cancelled' });
  expect(await queued()).toMatchObject([['create', 'inventory_counts', { status: 'cancelled' }, null]]);
});

it('gives rows of the whole shop no branch', async () => {
  await writer.create(deviceCategories, { name: 'Téléphones', icon: 'phone' });
  // The session has the branch 'alger', which a customer's row would get. A category belongs to
  // all branches, so the column stays null.
  expect((await db.first(sql`SELECT * FROM ${deviceCategories}`, deviceCategories))?.branchId).toBeNull();
});
