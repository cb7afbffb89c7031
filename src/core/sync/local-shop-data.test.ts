/*
 * Checks on a test database when a device may pass from one shop to another, and what outlives the
 * passage. Each test claims the data for a first shop, adds rows, then claims them for a second
 * one, which either throws or erases.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';
import { someRow } from '#core/db/test-database.ts';
import { insert } from '#core/db/write.ts';
import { claimLocalData, countUnsyncedWork, ShopSwitchBlocked } from './local-shop-data.ts';
import { testWriter } from './test-writer.ts';

it('makes way for another shop once only what stays on the device is left, such as photos of a sample repair', async () => {
  const { db } = testWriter();
  await claimLocalData(db, 'shop');
  for (const id of ['sample', 'real']) {
    await db.run(someRow(cases, { id, isDemo: id === 'sample' }));
    await db.run(someRow(attachments, { id: `photo-${id}`, kind: 'photo_intake', caseId: id }));
  }
  // Both photos still wait to be uploaded, but the one whose case has `isDemo` set is left out, so
  // uploads is 1 and not 2. That single photo is enough to block the claim below.
  expect(await countUnsyncedWork(db)).toEqual({ changes: 0, uploads: 1, codes: 0 });
  await expect(claimLocalData(db, 'other')).rejects.toThrow(ShopSwitchBlocked);
  await db.run(sql`UPDATE ${attachments} SET upload_status = 'uploaded' WHERE case_id = 'real'`);
  expect(await claimLocalData(db, 'other')).toBe('shop');
});

it('remembers what was printed for a shop while the device works for another', async () => {
  const { db } = testWriter();
  await claimLocalData(db, 'shop');
  const sale = newId();
  // The new id has 36 characters and outlasts the switch; `FAC-000001` has 10, below the limit of
  // 36, so its count goes.
  for (const subjectId of [sale, 'FAC-000001']) await db.run(insert(paperPrints, { subjectId, prints: 1 }));
  const print = { printKey: 'receipt', printedAt: '2026-03-31T09:05:00.000Z', channel: 'device_print' };
  await db.run(insert(pendingPrints, { ...print, id: 'waiting', tenantId: 'shop', caseId: 'c' }));
  await claimLocalData(db, 'other');
  await claimLocalData(db, 'shop');
  expect(await countRows(db, sql`${pendingPrints}`)).toBe(1);
  expect(await db.all(sql`SELECT * FROM ${paperPrints}`, paperPrints)).toEqual([
    { subjectId: sale, prints: 1 },
  ]);
});
