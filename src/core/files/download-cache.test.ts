/*
 * Exercises the two ways in which cached files leave a device: makeRoom when the cache is over its
 * limit, and removeForsaken for files without a record. Each test seals files in a vault over an
 * in-memory store and then looks at what is left. The first also writes the cache entries itself,
 * as makeRoom decides by the recorded sizes and access times and not by the files.
 */
import { expect, it } from 'vitest';
import { string } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { dropWaitingFiles } from '#core/sync/drop-waiting-files.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { DAY } from '#core/time/durations.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import { AttachmentVault } from './attachment-vault.ts';
import { makeRoom, removeForsaken } from './download-cache.ts';
import { Seal } from './seal.ts';

const MEGABYTE = 1_048_576;

// The limit is 500 MB unless the device sets one. With 200, 200 and 101 MB the excess is 1 MB: "a"
// goes, as nothing is freed before it, and "b" stays, as 200 MB are freed by then.
it.each<[string, string | undefined, number[], string[], string?]>([
  ['nothing while all fits', undefined, [200, 200, 100], ['a', 'b', 'c']],
  ['what was used longest ago', undefined, [200, 200, 101], ['b', 'c']],
  ['as many as it takes', undefined, [1, 1, 500], ['c']],
  ['by the size set for this device', '200', [100, 100, 100], ['b', 'c']],
  ['but never below 100 MB', '5', [50, 50], ['a', 'b']],
  ['nothing that the server does not have', undefined, [200, 200, 200], ['a', 'c'], 'a'],
])('removes %s', async (_, size, megabytes, left, waiting) => {
  const database = testDatabase();
  const files = memoryFileStore();
  const vault = new AttachmentVault(files, new Seal(memorySecureStore()));
  await writeState(database, 'photo_cache_mb', size);
  for (const [index, megabyte] of megabytes.entries()) {
    const attachmentId = 'abc'.charAt(index);
    // The file is empty, since only sizeBytes below counts towards the limit.
    await vault.write('shop', attachmentId, 'full', new Uint8Array());
    // The index as access time makes "a" the least recently used.
    const entry = { attachmentId, variant: 'full', sizeBytes: megabyte * MEGABYTE, lastAccessAt: index };
    await database.run(insert(downloadCache, entry));
  }
  if (waiting) await database.run(someRow(attachments, { id: waiting, kind: 'id_document' }));
  await makeRoom({ database, vault }, 'shop');
  const rows = await database.all(sql`SELECT attachment_id AS id FROM ${downloadCache}`, { id: string() });
  expect(rows.map(({ id }) => id)).toEqual(left);
  const stored = await files.list('attachments/shop');
  // Entry and file have to go together, so both are compared with the same list.
  expect(stored.map(({ name }) => name.at(-1))).toEqual(left);
});

it('keeps no papers of somebody whose device the shop did not buy after all', async () => {
  const database = testDatabase();
  const files = memoryFileStore();
  const vault = new AttachmentVault(files, new Seal(memorySecureStore()));
  await vault.write('shop', 'paper', 'full', new Uint8Array());
  await vault.write('shop', 'paper', 'thumb', new Uint8Array());
  const paper = { id: 'paper', kind: 'id_document', attachableId: 'purchase' } as const;
  await database.run(someRow(attachments, paper));
  // removeForsaken finds files only through their cache entries, so this batch has to leave one
  // for each variant, and no attachments row.
  await database.batch(dropWaitingFiles(['purchase']));
  // At two days, entries last used before the end of the first day are old enough.
  await removeForsaken({ database, vault, now: () => 2 * DAY }, 'shop');
  expect(await files.list('attachments/shop')).toEqual([]);
});
