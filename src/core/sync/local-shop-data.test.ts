import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow } from '#core/db/test-database.ts';
import { claimLocalData, countUnsyncedWork, ShopSwitchBlocked } from './local-shop-data.ts';
import { testWriter } from './test-writer.ts';

it('makes way for another shop once only what stays on the device is left, such as photos of a sample repair', async () => {
  const { db } = testWriter();
  await claimLocalData(db, 'shop');
  for (const id of ['sample', 'real']) {
    await db.run(someRow(cases, { id, isDemo: id === 'sample' }));
    await db.run(someRow(attachments, { id: `photo-${id}`, kind: 'photo_intake', caseId: id }));
  }
  expect(await countUnsyncedWork(db)).toEqual({ changes: 0, uploads: 1, codes: 0 });
  await expect(claimLocalData(db, 'other')).rejects.toThrow(ShopSwitchBlocked);
  await db.run(sql`UPDATE ${attachments} SET upload_status = 'uploaded' WHERE case_id = 'real'`);
  expect(await claimLocalData(db, 'other')).toBe('shop');
});
