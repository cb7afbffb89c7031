/*
 * Checks that describeFilters finds the names behind ids and gives them in the reader's language,
 * here Arabic.
 */
import { expect, it } from 'vitest';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { formatsFor } from '#core/l10n/formats.ts';
import { textIn } from '#core/l10n/text.ts';
import { zoneOf } from '#core/time/zone.ts';
import { describeFilters } from './describe-filters.ts';

it('names what a report is narrowed to in the language of its reader', async () => {
  const db = testDatabase();
  // The two tables keep translations differently: one inside the name itself, the other in a
  // column beside a plain name.
  await db.batch([
    someRow(partCategories, { id: 'screens', name: '{"fr":"Écrans","ar":"شاشات"}' }),
    someRow(deviceCategories, { id: 'phone', name: 'Téléphone', nameI18n: '{"ar":"هاتف"}' }),
  ]);
  const arabic = { t: textIn('ar'), format: formatsFor('ar', 'DZD', zoneOf(undefined)) };
  const chosen = { partCategoryId: 'screens', categoryId: 'phone' };
  const described = await describeFilters(db, 'shop', chosen, arabic);
  // Keeps what follows the last colon, ordinary or full-width, so the wording of the labels does
  // not matter.
  expect(described.map((words) => words.split(/[:：]\s*/).at(-1))).toEqual(['شاشات', 'هاتف']);
});
