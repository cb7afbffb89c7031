/*
 * Checks which parts listPartsForDevice offers for a brand and a model, with parts stored in a
 * test database. A part either names the models it fits or counts as universal, and the tests ask
 * for both kinds, then for the order of the results.
 */
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { listPartsForDevice } from './parts-for-device.ts';

// A star at the end stands for any rest, even none, while an empty or missing model means all of
// the brand. Capitals and outer spaces do not matter. Other signs are taken literally: `[8]?` must
// not match 85.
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
  const idsOf = async (are: 'fitting' | 'universal') => {
    const { rows } = await listPartsForDevice(db, viewer, { search: '', brand, model, are, limit: 50 });
    return rows.map(({ id }) => id);
  };
  // A screen that does not fit is not universal either, so it appears in neither list.
  expect(await idsOf('fitting')).toEqual(fits ? ['screen'] : []);
  expect(await idsOf('universal')).toEqual(['glue']);
});

it('offers what is named like the device first, if an import did not tell which models a part fits', async () => {
  const db = testDatabase();
  const names = ['Batterie A52', 'Colle', 'Écran Galaxy S21', 'Écran iPhone 13', 'Écran Samsung A52'];
  await Promise.all(names.map((name) => db.run(someRow(parts, { id: name, name }))));
  const device = { search: '', brand: 'Samsung', model: 'Galaxy A52', are: 'universal', limit: 3 } as const;
  const { rows, count } = await listPartsForDevice(db, someViewer(), device);
  // The first name shares two words with the device, the next two share one each and follow by
  // name. `count` tells all five, although the limit is 3.
  expect(rows.map(({ name }) => name)).toEqual(['Écran Samsung A52', 'Batterie A52', 'Écran Galaxy S21']);
  expect(count).toBe(5);
});

it('offers all parts by their names for a device that nobody has named', async () => {
  const db = testDatabase();
  await Promise.all(['Écran', 'Colle'].map((name) => db.run(someRow(parts, { id: name, name }))));
  // Asks for fitting parts, yet gets those without a list of models, as there is no device to
  // compare with.
  const device = { search: '', brand: '', model: '', are: 'fitting', limit: 50 } as const;
  const { rows } = await listPartsForDevice(db, someViewer(), device);
  expect(rows.map(({ name }) => name)).toEqual(['Colle', 'Écran']);
});
