/*
 * Follows devices through repeated visits of one repair and checks whose code listSecretItems
 * gives for each. A device without a code takes over the holder found for its former row, so the
 * visits have to be read in the order of their cycles.
 */
import { expect, it } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { listSecretItems } from './case-secret-items.ts';

it('knows the unlock code of a device that came back, until it gets another one', async () => {
  const { db } = testWriter();
  const device = (id: string, cycle: number, reopenedFromItemId: string | null) =>
    db.run(someRow(caseItems, { id, caseId: 'case', cycle, itemIndex: 1, reopenedFromItemId }));
  const code = (caseItemId: string) =>
    db.run(someRow(itemSecrets, { id: `code of ${caseItemId}`, caseItemId, secretType: 'pin' }));
  await device('phone', 1, null);
  await device('tablet', 1, null);
  await device('phone again', 2, 'phone');
  await device('tablet again', 2, 'tablet');
  await device('phone once more', 3, 'phone again');
  await code('phone');
  const codes = async () => Object.fromEntries(await listSecretItems(db, { tenantId: 'shop' }, 'case'));
  // Neither tablet row has a code, so both are absent from the map.
  expect(await codes()).toEqual({ phone: 'phone', 'phone again': 'phone', 'phone once more': 'phone' });
  // The nearest code wins: the third visit now points to the second.
  await code('phone again');
  expect(await codes()).toMatchObject({ phone: 'phone', 'phone once more': 'phone again' });
});
