import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { cases } from '#core/db/tables/cases.ts';
import { insert } from '#core/db/write.ts';
import { claimLocalData, countUnsyncedWork, ShopSwitchBlocked } from './local-shop-data.ts';
import { testShop } from './test-shop.ts';

it('makes way for another shop once only what stays on the device is left, such as photos of a sample repair', async () => {
  const { db } = testShop();
  await claimLocalData(db, 'shop');
  const made = { tenantId: 'shop', createdAt: 1, updatedAt: 1 };
  const repair = {
    ...made,
    trackingToken: '',
    customerId: 'c',
    currency: 'DZD',
    receivedAt: 1,
    statusChangedAt: 1,
  };
  for (const id of ['sample', 'real']) {
    await db.run(insert(cases, { ...repair, id, reference: id, isDemo: id === 'sample' }));
    const photo = {
      ...made,
      id: `photo-${id}`,
      kind: 'photo_intake',
      mime: 'image/jpeg',
      caseId: id,
    } as const;
    await db.run(insert(attachments, photo));
  }
  expect(await countUnsyncedWork(db)).toEqual({ changes: 0, uploads: 1, codes: 0 });
  await expect(claimLocalData(db, 'other')).rejects.toThrow(ShopSwitchBlocked);
  await db.run(sql`UPDATE ${attachments} SET upload_status = 'uploaded' WHERE case_id = 'real'`);
  expect(await claimLocalData(db, 'other')).toBe('shop');
});
