/*
 * Runs selectBatch against a test database filled through enqueue, to cover what depends on
 * reading the queue: portions that end inside an action, and operations blocked by a refused one.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import type { Operation } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { enqueue } from '../outbox.ts';
import { selectBatch } from './select-batch.ts';

it('finds the one change that can travel behind hundreds that cannot, however they are read', async () => {
  const db = testDatabase();
  const wait = (entityId: string, entity: string, groupId?: string) =>
    enqueue(db, {
      entityId,
      entity,
      groupId,
      op: 'update',
      changes: {},
      userId: 'amel',
      serverTime: 1,
      now: 1,
    });
  // These 399 and the first half of the action fill the first portion of 400. As more may wait,
  // the last action is set aside and nothing is left to send, so 800 are read next and show the
  // action whole.
  for (let count = 0; count < 399; count++) await wait(`supplier ${count}`, 'suppliers');
  // The first portion that is read ends in the middle of this action. On its own, this half could be sent.
  await wait('half', 'customers', 'action');
  await wait('other half', 'suppliers', 'action');
  await wait('free', 'customers');
  const batch = await db.transaction((tx) => selectBatch(tx, 1));
  expect(batch.map(({ entityId }) => entityId)).toEqual(['free']);
});

it('sends no half of an action whose other half waits for something that was refused', async () => {
  const db = testDatabase();
  const time = { userId: 'amel', serverTime: 1, now: 1, changes: {} };
  const enqueueAs = (entity: string, op: Operation, groupId?: string, parents?: string[]) =>
    enqueue(db, { ...time, entity, entityId: entity, op, groupId, parents });
  await enqueueAs('cases', 'create');
  // The queue holds only this operation so far, so the query needs no condition and the update
  // below rejects nothing else.
  const refused = (await db.first(sql`SELECT * FROM ${outboxOps}`, outboxOps))!.opId;
  await db.run(sql`UPDATE ${outboxOps} SET state = 'rejected'`);
  await enqueueAs('payments', 'create', 'payment', [refused]);
  // It has no refused parent itself and is blocked only through its group.
  await enqueueAs('customers', 'update', 'payment');
  expect(await db.transaction((tx) => selectBatch(tx, 1))).toEqual([]);
});
