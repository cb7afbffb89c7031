/*
 * Checks which answers are offered for a refused action, and what each answer does to the outbox,
 * to the local rows and to what the server is told. Cases write through a test writer, so that
 * real operations land in the outbox, and then set their states by hand to play the server's
 * refusal. The resolve helper runs resolveIssue against a fake API whose answer the case picks.
 * Operations are read back in the order of their seq, so an index into them stands for the order
 * in which they were written.
 */
import { beforeEach, expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { someRow } from '#core/db/test-database.ts';
import { applyPushResults } from '../push/apply-results.ts';
import { selectBatch } from '../push/select-batch.ts';
import type { SyncApi } from '../sync-api.ts';
import { SyncClock } from '../sync-clock.ts';
import type { IssueResolution, PushResult } from '../sync-messages.ts';
import { readState, writeState } from '../sync-state.ts';
import { testWriter } from '../test-writer.ts';
import type { WireRow } from '../wire.ts';
import { type IssueAction, issueActionsFor } from './issue-actions.ts';
import { resolveIssue } from './resolve-issue.ts';

let shop: ReturnType<typeof testWriter>;
/**
 * The resolutions that the fake server took, in order. A call that it answers with an error leaves
 * nothing here.
 */
let told: IssueResolution[];
/**
 * How often a sync was asked for. It stays 0 when settling fails, as resolveIssue syncs after its
 * changes are written.
 */
let syncs: number;

beforeEach(() => {
  shop = testWriter();
  told = [];
  syncs = 0;
});

/**
 * The order by seq matters: cases pick operations by index, and a retried action must still be
 * found at its old index.
 */
const operations = () => shop.db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
const states = async () => (await operations()).map(({ op, state }) => `${op} ${state}`);
const customerRows = () => shop.db.all(sql`SELECT * FROM ${customers} ORDER BY name`, customers);

/** The server has refused the first operation, and the ones that build on it are blocked. */
async function refuseFirst(state: 'rejected' | 'conflict', record?: WireRow): Promise<void> {
  // Without a record the column is null, so dropping the change has to ask the API for the
  // server's row.
  const serverRecord = record ? JSON.stringify(record) : null;
  await shop.db.run(
    sql`UPDATE ${outboxOps} SET state = ${state}, server_record = ${serverRecord} WHERE seq = 1`,
  );
  // Selecting a batch is what marks the dependants as blocked. It can also take other operations
  // in flight, which the next statement puts back to pending, as nothing is sent here.
  await shop.db.transaction((tx) => selectBatch(tx, 1));
  await shop.db.run(sql`UPDATE ${outboxOps} SET state = 'pending' WHERE state = 'in_flight'`);
}

/**
 * Settles the operation at index `which`. An ApiError as the answer is thrown, an object is merged
 * over an applied result, so `{}` means that the retry was taken, and undefined gives an answer
 * without any retry result.
 */
async function resolve(
  action: IssueAction,
  answer: Partial<PushResult> | ApiError | undefined,
  which = 0,
): Promise<boolean> {
  const api: Partial<SyncApi> = {
    async resolveIssue(_opId, resolution) {
      if (answer instanceof ApiError) throw answer;
      told.push(resolution);
      return { retryResult: answer && { opId: '', state: 'applied', ...answer } };
    },
    // The server's row cannot be had this way, so a case that needs one has to give a record to
    // refuseFirst.
    findIssueServerRow: async () => undefined,
  };
  const sync = async () => void syncs++;
  // The clock stands still at 1, so the outcome does not hang on the real time.
  const context = { database: shop.db, api: api as SyncApi, clock: new SyncClock(() => 1), sync };
  return resolveIssue(context, (await operations())[which]!, action);
}

/** A customer that the server has, changed here. */
async function changedCustomer(): Promise<string> {
  // Written as server data, the customer leaves no operation in the outbox. The update below is
  // therefore the one with seq 1 that refuseFirst refuses.
  const id = await shop.writer.transaction((tx) => tx.asServerData().create(customers, { name: 'Amel' }));
  await shop.writer.update(customers, id, { name: 'Amel B.', notes: 'mine' });
  return id;
}

// A rejected create is new to the server, so there is nothing of the server's to keep. A create in
// conflict does not count as new, and a blocked operation without a refused one beside it can just
// be given up.
it.each([
  ['blocked', 'update', ['discard']],
  ['rejected', 'create', ['retry', 'discard']],
  ['rejected', 'delete', ['keepServer', 'retry']],
  ['conflict', 'create', ['keepServer', 'retry']],
  ['pending', 'update', []],
])('offers for a %s %s: %j', (state, op, actions) => {
  expect(issueActionsFor([{ state, op }])).toEqual(actions);
});

// Blocked operations do not count when the answers are chosen, so the first action is still new as
// a whole. One rejected update is enough to make the second one something that the server has a
// version of.
it('offers to give up only what is new as a whole', () => {
  const made = { state: 'rejected', op: 'create' };
  expect(issueActionsFor([made, { state: 'blocked', op: 'create' }])).toEqual(['retry', 'discard']);
  expect(issueActionsFor([made, { state: 'rejected', op: 'update' }])).toEqual(['keepServer', 'retry']);
});

// The name comes from the server's record, while the notes stay 'later', because the second update
// is still waiting to be sent. The refused operation was a conflict, so the server is told
// keep_server.
it("takes the server's version, but for what was changed again since", async () => {
  const id = await changedCustomer();
  await shop.db.run(sql`UPDATE ${outboxOps} SET attempts = 1`);
  await shop.writer.update(customers, id, { notes: 'later' });
  await refuseFirst('conflict', { id, name: 'Theirs', notes: 'theirs' });
  await resolve('keepServer', undefined);
  expect(await customerRows()).toMatchObject([{ name: 'Theirs', notes: 'later', localRejected: false }]);
  expect(await states()).toEqual(['update resolved', 'update pending']);
  expect([told, syncs]).toEqual([[{ resolution: 'keep_server' }], 1]);
});

// The record dates from the refusal, at version 5, but the row has since reached version 7.
// Writing the record over it would bring back an older name.
it('leaves a record as others have changed it since the refusal', async () => {
  const id = await changedCustomer();
  await refuseFirst('conflict', { id, name: 'Theirs', sync_version: 5 });
  await shop.db.run(sql`UPDATE ${customers} SET name = 'Theirs, later', sync_version = 7`);
  await resolve('keepServer', undefined);
  expect(await customerRows()).toMatchObject([
    { name: 'Theirs, later', syncVersion: 7, localRejected: false },
  ]);
});

// The record still says that the customer is not deleted, at version 5. The deletion is then taken
// at version 7, so the older record must not undo it.
it('brings nothing back that was deleted since the refusal', async () => {
  const id = await changedCustomer();
  await refuseFirst('conflict', { id, name: 'Theirs', sync_version: 5, deleted_at: null });
  await shop.writer.delete(customers, id);
  const [, deletion] = await operations();
  const taken = { opId: deletion!.opId, state: 'applied', syncVersion: 7 } as const;
  // Plays the server's answer to the deletion alone. The refused update stays in the outbox for
  // the next step.
  await shop.db.transaction((tx) => applyPushResults(tx, [deletion!], { results: [taken] }, 1));
  await resolve('keepServer', undefined);
  expect((await customerRows())[0]?.deletedAt).not.toBeNull();
});

// Neither the operation nor the API supplies the server's row here, so the name of the table is
// noted under reshape_tables and its rows can be fetched anew.
it("fetches a table again of which the server's version is not known", async () => {
  await changedCustomer();
  await refuseFirst('rejected');
  await resolve('keepServer', undefined);
  expect(await readState(shop.db, 'reshape_tables')).toBe('customers');
});

// A move takes its base version and its `from` from the row as it is at the time of the retry: 7
// and 'returned', not what held when the device was sold. The note given with the move is kept
// beside them.
it('tries a move again from where the record stands now, and lets go on what waited for it', async () => {
  const device = { reference: 'OCC-1', purchasePrice: 1, currency: 'DZD', purchasedAt: 1 };
  const id = await shop.writer.transaction((tx) => tx.asServerData().create(usedDevices, device));
  await shop.writer.transition(usedDevices, id, 'sold', { meta: { note: 'x' } });
  await refuseFirst('conflict');
  await shop.db.run(sql`UPDATE ${usedDevices} SET status = 'returned', sync_version = 7`);
  await resolve('retry', {});
  const changes = { status: 'sold' };
  expect(told).toEqual([
    { resolution: 'retry', changes, base_version: 7, meta: { from: 'returned', note: 'x' } },
  ]);
  expect(await states()).toEqual(['transition resolved']);
});

// The second refusal goes through applyPushResults, so the operation takes on the new state and
// code. As it is still in trouble, resolveIssue returns false.
it('keeps a change that is refused again, with the reason', async () => {
  await changedCustomer();
  await refuseFirst('rejected');
  expect(await resolve('retry', { state: 'conflict', code: 'version_conflict' })).toBe(false);
  expect(await operations()).toMatchObject([{ state: 'conflict', errorCode: 'version_conflict' }]);
});

/** A customer whom the server refused, with a phone number that is blocked by that. */
async function refusedCustomer(): Promise<void> {
  // Two separate writes make two actions: the phone number is not part of the customer's action,
  // but depends on it.
  const customerId = await shop.writer.create(customers, { name: 'Amel' });
  const phone = { phone: '1', phoneDigits: '1', nationalDigits: '1' };
  await shop.writer.create(customerPhones, { ...phone, customerId });
  await refuseFirst('rejected');
  expect(await states()).toEqual(['create rejected', 'create blocked']);
}

// The server retried the customer itself, so that operation is resolved at once. The phone number
// was never sent and goes back to pending for the next push.
it('sends what waited for a new record once that is taken', async () => {
  await refusedCustomer();
  expect(await resolve('retry', {})).toBe(true);
  expect(await states()).toEqual(['create resolved', 'create pending']);
});

// The operations are, by seq: the new customer, the phone number, the older notes with the city,
// and the newer notes. The third is blocked along with the phone number that it was written with.
// As the fourth is already applied, releasing the third must take 'older' out of it, or it would
// overwrite 'newer'. Only the city is left to send.
it('sends nothing that waited of which the server has taken a later value', async () => {
  const known = await shop.writer.transaction((tx) => tx.asServerData().create(customers, { name: 'Known' }));
  const customerId = await shop.writer.create(customers, { name: 'Amel' });
  await shop.writer.transaction(async (tx) => {
    await tx.create(customerPhones, { customerId, phone: '1', phoneDigits: '1', nationalDigits: '1' });
    await tx.update(customers, known, { notes: 'older', city: null });
  });
  await refuseFirst('rejected');
  await shop.writer.update(customers, known, { notes: 'newer' });
  // Seq 4 is the update with the newer notes. Applied means that the server has it.
  await shop.db.run(sql`UPDATE ${outboxOps} SET state = 'applied' WHERE seq = 4`);
  await resolve('retry', {});
  expect((await operations())[2]).toMatchObject({ state: 'pending', changes: '{"city":null}' });
});

// The server is told of the refused customer alone. The blocked phone number is discarded here,
// and its local row goes too.
it('drops with a new record what builds on it', async () => {
  await refusedCustomer();
  await resolve('discard', undefined);
  expect(await states()).toEqual(['create resolved', 'create discarded']);
  expect(await shop.db.all(sql`SELECT * FROM ${customerPhones}`, customerPhones)).toEqual([]);
});

// The update of the known customer does not depend on the new one, but it shares a transaction
// with the phone number that does. An action stands or falls as a whole, so both are discarded.
it('takes back all of an action that waited for something, once that is given up', async () => {
  const known = await shop.writer.transaction((tx) => tx.asServerData().create(customers, { name: 'Known' }));
  const customerId = await shop.writer.create(customers, { name: 'Amel' });
  await shop.writer.transaction(async (tx) => {
    await tx.create(customerPhones, { customerId, phone: '1', phoneDigits: '1', nationalDigits: '1' });
    await tx.update(customers, known, { notes: 'knows Amel' });
  });
  await refuseFirst('rejected');
  expect(await states()).toEqual(['create rejected', 'create blocked', 'update blocked']);
  await resolve('discard', undefined);
  expect(await states()).toEqual(['create resolved', 'create discarded', 'update discarded']);
  // The update was blocked, not refused, so no server row was looked up for it. The table is noted
  // instead, to get the known customer's own values back.
  expect(await readState(shop.db, 'reshape_tables')).toContain('customers');
});

/** A customer that the server has, renamed together with a new phone number: both were refused. */
async function refusedAction(): Promise<void> {
  // The phone number's row is made anew on a retry, and a case below expects this tenant on it.
  await writeState(shop.db, 'tenant_id', 'shop');
  const customerId = await shop.writer.transaction((tx) =>
    tx.asServerData().create(customers, { name: 'Amel' }),
  );
  await shop.writer.transaction(async (tx) => {
    await tx.update(customers, customerId, { name: 'Amel B.' });
    await tx.create(customerPhones, { customerId, phone: '1', phoneDigits: '1', nationalDigits: '1' });
  });
  // Puts the local tables in the state that follows a refusal: the old name is back, at a newer
  // version, and the phone number is gone. A retry therefore has to show both changes again.
  await shop.db.batch([
    sql`UPDATE ${outboxOps} SET state = 'rejected', error_code = 'sync_group_failed'`,
    sql`UPDATE ${customers} SET name = 'Amel', sync_version = 7`,
    sql`DELETE FROM ${customerPhones}`,
  ]);
}

// Two operations cannot be retried by the server in one call, so the old ones are settled there,
// the update with keep_server and the rejected create with discard. The same outbox rows then get
// new ids and a new group but keep their seq, which leaves them ahead of the customer added later.
it('puts a whole action back in its place, as one that the server has never seen', async () => {
  await refusedAction();
  const former = await operations();
  await shop.writer.create(customers, { name: 'Later' });
  expect(await resolve('retry', undefined)).toBe(true);
  expect(told).toEqual([{ resolution: 'keep_server' }, { resolution: 'discard' }]);
  const [renamed, phoned, later] = await operations();
  expect([renamed, phoned, later]).toMatchObject([
    {
      op: 'update',
      state: 'pending',
      baseVersion: former[0]!.baseVersion,
      groupId: phoned!.groupId,
      errorCode: null,
    },
    { op: 'create', state: 'pending', clientTs: former[1]!.clientTs },
    { op: 'create', groupId: null },
  ]);
  // The server has settled the former ids, so the renewed operations must not go out under them.
  expect(former.map(({ opId }) => opId)).not.toContain(phoned!.opId);
  expect(former[1]!.groupId).not.toBe(phoned!.groupId);
  expect(await customerRows()).toMatchObject([{ name: 'Amel B.', localDirty: true }, { name: 'Later' }]);
  expect(await shop.db.all(sql`SELECT * FROM ${customerPhones}`, customerPhones)).toMatchObject([
    { phone: '1', tenantId: 'shop', localDirty: true },
  ]);
});

// The later rename to 'Amel C.' was made after the refused one, so showing 'Amel B.' again must
// not cover it.
it('shows what is tried again, but for what was changed again since', async () => {
  await refusedAction();
  const [customer] = await customerRows();
  await shop.writer.update(customers, customer!.id, { name: 'Amel C.' });
  expect(await resolve('retry', undefined)).toBe(true);
  expect(await customerRows()).toMatchObject([{ name: 'Amel C.' }]);
});

// The return consists of a new visit and a move of the repair to pending. Trying it again must
// also restore what the move does to the repair: the current visit is number 2 and the closing
// date is gone. The promised date of 9 was set after the refusal, so it stays.
it('shows a repair in its next visit when its return is tried again', async () => {
  await writeState(shop.db, 'tenant_id', 'shop');
  const delivered = { id: 'repair', status: 'delivered', closedAt: 5, promisedAt: 4 } as const;
  await shop.db.run(someRow(cases, delivered));
  await shop.writer.transaction(async (tx) => {
    const cycle_id = await tx.create(caseCycles, { caseId: 'repair', number: 2, openedAt: 6 });
    await tx.transition(cases, 'repair', 'pending', { meta: { reopen: { cycle_id } } });
  });
  await shop.db.batch([
    sql`UPDATE ${outboxOps} SET state = 'rejected'`,
    sql`UPDATE ${cases} SET status = 'delivered'`,
    sql`DELETE FROM ${caseCycles}`,
  ]);
  await shop.writer.update(cases, 'repair', { promisedAt: 9 });
  await resolve('retry', undefined);
  const [visit] = await shop.db.all(sql`SELECT * FROM ${caseCycles}`, caseCycles);
  expect(await shop.db.all(sql`SELECT * FROM ${cases}`, cases)).toMatchObject([
    { status: 'pending', currentCycle: 2, currentCycleId: visit!.id, closedAt: null, promisedAt: 9 },
  ]);
});

// The phone number is tried while its customer is still refused. The check for that comes before
// the server is told anything, hence the empty list.
it('tries nothing again that builds on something that is still refused', async () => {
  const customerId = await shop.writer.create(customers, { name: 'Amel' });
  const phone = { phone: '1', phoneDigits: '1', nationalDigits: '1' };
  await shop.writer.create(customerPhones, { ...phone, customerId });
  await shop.db.run(sql`UPDATE ${outboxOps} SET state = 'rejected'`);
  expect(await resolve('retry', undefined, 1)).toBe(false);
  expect(told).toEqual([]);
  expect(await states()).toEqual(['create rejected', 'create rejected']);
});

// Both operations must be reported before the local transaction runs. If the second report fails,
// the first has already been taken by the server, yet nothing has changed here, so the whole can
// be repeated.
it.each(['retry', 'keepServer'] as const)(
  'changes nothing until the server has heard of all that an action wrote: %s',
  async (action) => {
    await refusedAction();
    // One entry for each report, where undefined means success: the first attempt uses two and
    // fails on the second, and the next attempt reports both operations again.
    const answers = [undefined, new ApiError('network', 'network_error'), undefined, undefined];
    const api = {
      async resolveIssue() {
        const answer = answers.shift();
        if (answer) throw answer;
        return { retryResult: undefined };
      },
      findIssueServerRow: async () => undefined,
    } as Partial<SyncApi> as SyncApi;
    const context = { database: shop.db, api, clock: new SyncClock(() => 1), sync: async () => {} };
    const [first] = await operations();
    await expect(resolveIssue(context, first!, action)).rejects.toThrow(ApiError);
    expect(await states()).toEqual(['update rejected', 'create rejected']);
    await resolveIssue(context, first!, action);
    const state = action === 'retry' ? 'pending' : 'resolved';
    expect(await states()).toEqual([`update ${state}`, `create ${state}`]);
  },
);

/**
 * What the API throws for an operation that it does not know. Settling treats this as no answer,
 * unlike a network error, which is passed on.
 */
const unknown = new ApiError('notFound', 'not_found', { status: 404 });

// An unknown operation that is retried goes back to pending, to be sent like a new one, and its
// dependant is released with it. A discard goes on as if the server had agreed. The number is how
// many customers are left.
it.each<[IssueAction, string[], number]>([
  ['retry', ['create pending', 'create pending'], 1],
  ['discard', ['create resolved', 'create discarded'], 0],
])('settles by itself what the server never noted: %s', async (action, expected, rows) => {
  await refusedCustomer();
  await resolve(action, unknown);
  expect(await states()).toEqual(expected);
  expect(await customerRows()).toHaveLength(rows);
});

// In the second case the server does answer, but without a result, so it is unclear whether the
// change was taken. Both errors are thrown before the transaction, which leaves the outbox as it
// was.
it.each<[string, ApiError | undefined]>([
  ['cannot be reached', new ApiError('network', 'network_error')],
  ['does not say what became of it', undefined],
])('changes nothing when the server %s', async (_how, answer) => {
  await refusedCustomer();
  await expect(resolve('retry', answer)).rejects.toThrow();
  expect(await states()).toEqual(['create rejected', 'create blocked']);
  expect(syncs).toBe(0);
});
