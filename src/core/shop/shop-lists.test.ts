/*
 * Writes rows through a test writer, reads them back with the list functions, and checks order,
 * names and which rows are left out.
 */
import { expect, it } from 'vitest';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { listCommonProblems } from './common-problems.ts';
import { listDeviceCategories } from './device-categories.ts';

it("lists the kinds of devices in the shop's order, named in each language as far as somebody did", async () => {
  const { db, writer } = testWriter();
  // An empty translation counts as missing, so `ar` falls back to `Phone` while `fr` gives
  // `Téléphone`.
  const nameI18n = '{"fr":"Téléphone","ar":""}';
  await writer.create(deviceCategories, { name: 'Watch', sortOrder: 2 });
  // This is valid JSON but not an object, so the plain name is used. `Tablet` also ties with
  // `Watch` at 2 and comes first, though it was created later.
  await writer.create(deviceCategories, { name: 'Tablet', sortOrder: 2, nameI18n: '"Tablette"' });
  await writer.create(deviceCategories, { name: 'Phone', sortOrder: 1, nameI18n });
  // Neither the inactive `Fax` nor the deleted `Pager` may show up below.
  await writer.create(deviceCategories, { name: 'Fax', isActive: false });
  await writer.delete(deviceCategories, await writer.create(deviceCategories, { name: 'Pager' }));

  const categories = await listDeviceCategories(db, { tenantId: 'shop' });
  expect(categories.map((category) => category.name.fr)).toEqual(['Téléphone', 'Tablet', 'Watch']);
  expect(categories.map((category) => category.name.ar)).toEqual(['Phone', 'Tablet', 'Watch']);
});

it('lists the most frequent faults first', async () => {
  const { db, writer } = testWriter();
  // Usage decides before sort order: `Rare` has sort order 1 but comes last with 0 uses. `First`
  // and `Second` tie at 9, so 1 goes before 2.
  for (const [label, usageCount, sortOrder] of [
    ['Rare', 0, 1],
    ['Second', 9, 2],
    ['First', 9, 1],
  ] as const) {
    await writer.create(commonProblems, { label, usageCount, sortOrder });
  }
  const problems = await listCommonProblems(db, { tenantId: 'shop' });
  expect(problems.map(({ label }) => label.fr)).toEqual(['First', 'Second', 'Rare']);
});
