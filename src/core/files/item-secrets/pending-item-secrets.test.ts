/*
 * Runs sendItemSecrets against a stub API to see which waiting codes are sent, kept or deleted.
 * The outcome depends on the error stored with the code, on whether the member may store codes,
 * and on what this device knows of the row the code belongs to. Both tests call it repeatedly on
 * the same database, as a later attempt builds on what the earlier one left.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { enqueue } from '#core/sync/outbox.ts';
import type { ItemSecretApi } from './item-secret-api.ts';
import { sendItemSecrets } from './pending-item-secrets.ts';

const code = { secretType: 'pin', secretValue: new LockSecretValue('1234'), createdAt: 1 } as const;
const situation = { tenantId: 'shop', seesCodes: true, now: 1 };

it('sends a code that the server refused to one member once the next may store it', async () => {
  const db = testDatabase();
  const refused = { ...code, tenantId: 'shop', caseId: 'repair', lastError: 'forbidden' };
  // With this row the device counts as needing its code. Without it, the refused code would be
  // deleted unsent.
  await db.run(someRow(caseItems, { id: 'device', itemIndex: 1 }));
  await db.run(insert(pendingItemSecrets, { ...refused, caseItemId: 'device' }));
  const sent: string[] = [];
  const api = { save: async (_, id) => void sent.push(id) } as Partial<ItemSecretApi> as ItemSecretApi;
  // The refusal holds the code back, and the entry stays for the next call.
  await sendItemSecrets(db, api, { ...situation, storesCodes: false });
  expect(sent).toEqual([]);
  await sendItemSecrets(db, api, { ...situation, storesCodes: true });
  expect(sent).toEqual(['device']);
});

it('keeps the code of a device that the server refused for as long as somebody may try again', async () => {
  const db = testDatabase();
  // Only the queued creation exists, with no case_items row, so this device cannot tell by itself
  // whether the code is still needed.
  const device = { entity: 'case_items', entityId: 'device', op: 'create', changes: {} } as const;
  await enqueue(db, { ...device, userId: 'amel', serverTime: 1, now: 1 });
  await db.run(
    insert(pendingItemSecrets, { ...code, tenantId: 'shop', caseId: 'repair', caseItemId: 'device' }),
  );
  // The server has never heard of the device.
  const save = () => Promise.reject(new ApiError('notFound', 'not_found'));
  const api = { save } as Partial<ItemSecretApi> as ItemSecretApi;
  const codesAfter = async (state: string) => {
    await db.run(sql`UPDATE ${outboxOps} SET state = ${state}`);
    await sendItemSecrets(db, api, { ...situation, storesCodes: true });
    return countRows(db, sql`${pendingItemSecrets}`);
  };
  // A rejected creation still counts as waiting, so the code is skipped before save is called.
  expect(await codesAfter('rejected')).toBe(1);
  // Once it is resolved, save is tried and answers not_found. As the device is unknown here too,
  // the code is deleted.
  expect(await codesAfter('resolved')).toBe(0);
});
