import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { listPartsForDevice } from './parts-for-device.ts';

it.each([
  ['Galaxy A*', 'samsung', ' galaxy a52 ', true],
  ['Galaxy A*', 'Samsung', 'Galaxy A', true],
  ['*', 'Samsung', '', true],
  ['', 'Samsung', 'Galaxy A52', true],
  [undefined, 'Samsung', 'Galaxy A52', true],
  ['', 'Apple', 'iPhone 13', false],
  ['Galaxy A5', 'Samsung', 'Galaxy A52', false],
  ['Galaxy A*', 'Apple', 'Galaxy A52', false],
  ['Tab [8]?', 'Samsung', 'tab [8]?', true],
  ['Tab [8]?', 'Samsung', 'Tab 85', false],
])('offers a part made for Samsung %s with a %s %s: %s', async (pattern, brand, model, fits) => {
  const db = testDatabase();
  const compatibleModels = JSON.stringify([{ brand: 'Samsung', model: pattern }]);
  await db.run(someRow(parts, { id: 'screen', name: 'Écran', compatibleModels }));
  await db.run(someRow(parts, { id: 'glue', name: 'Colle' }));
  const viewer = someViewer();
  const found = await listPartsForDevice(db, viewer, { search: '', brand, model });
  expect(found.fitting.map(({ id }) => id)).toEqual(fits ? ['screen'] : []);
  expect(found.universal.map(({ id }) => id)).toEqual(['glue']);
});
