/*
 * Runs the part queries against a test database: lists by filter, the lookup by code, the choice
 * of one meant part, and the hiding of costs. The same rows are added before each test, and
 * several tests add their own on top. Expected lists name every match in order, so a new shared
 * row can change many cases at once.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import type { PartialRow } from '#core/db/table.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { findMeantPart } from './find-meant-part.ts';
import { findPartByCode, readPart } from './part-detail.ts';
import { everyPart, filteredBy, listParts, type PartListFilter } from './part-list.ts';
import { categoryName } from './part-options.ts';

let db: Database;
const viewer = someViewer();

/**
 * The name doubles as the id, so tests can pass names where ids are expected.
 */
const add = (name: string, part: PartialRow<typeof parts> = {}) =>
  db.run(someRow(parts, { id: name, name, ...part }));

beforeEach(async () => {
  // Some codes collide on purpose: `AbC` is the barcode of one part and the SKU of another, and
  // `ecr-1` is the SKU of an active part and the barcode of an inactive one. The last two rows
  // belong to another tenant or are deleted, so no list may show them.
  db = testDatabase();
  await add('Écran 50%', { sku: 'ecr-1', barcode: 'AbC', brand: 'Élite', qtyCache: 6, alertThreshold: 2 });
  await add('Batterie', { sku: 'AbC', qtyCache: -3, isActive: true });
  await add('Vitre', { qtyCache: 5, reservedQtyCache: 4, alertThreshold: 2, quality: 'oem' });
  await add('Pose', { trackStock: false });
  await add('Ancien', { barcode: 'ecr-1', sku: 'old-1', isActive: false });
  await add('Câble', { barcode: '885909950805', isActive: false });
  await add('Ailleurs', { tenantId: 'other' });
  await add('Effacé', { deletedAt: 5 });
});

it('offers no sample for what counts the stock: that would be removed with it', async () => {
  await writeState(db, 'onboarding.sample_ids', JSON.stringify({ parts: ['Vitre'] }));
  const list = (filter: Partial<PartListFilter>) =>
    listParts(db, filteredBy(viewer, { ...everyPart, search: 'vitre', ...filter }), 9, viewer);
  expect(await list({})).toMatchObject([{ name: 'Vitre', isSample: true }]);
  expect(await list({ trackedOnly: true })).toEqual([]);
});

// `5_%` finds nothing because `_` and `%` are matched literally; as wildcards they would match
// `50%`. `abc` misses the barcode `AbC`, which is compared with its case, but finds the same SKU.
// `élite` finds no brand because NOCASE folds only ASCII letters. Vitre is low with 5 pieces, as 4
// are reserved and 1 is left against a threshold of 2.
it.each<[Partial<PartListFilter>, string]>([
  [{}, 'Batterie, Écran 50%, Pose, Vitre'],
  [{ search: ' ecran ' }, 'Écran 50%'],
  [{ search: '0%' }, 'Écran 50%'],
  [{ search: '5_%' }, ''],
  [{ search: 'ELI' }, 'Écran 50%'],
  [{ search: 'AbC' }, 'Batterie, Écran 50%'],
  [{ search: 'abc' }, 'Batterie'],
  [{ brand: 'élite' }, ''],
  [{ brand: 'ÉLITE' }, 'Écran 50%'],
  [{ quality: 'oem' }, 'Vitre'],
  [{ level: 'ok' }, 'Écran 50%'],
  [{ level: 'low' }, 'Vitre'],
  [{ level: 'out' }, 'Batterie'],
  [{ negativeOnly: true }, 'Batterie'],
  [{ trackedOnly: true, showInactive: true }, 'Ancien, Batterie, Câble, Écran 50%, Vitre'],
])('lists parts by %j', async (change, names) => {
  const where = filteredBy(viewer, { ...everyPart, ...change });
  expect((await listParts(db, where, 50, viewer)).map(({ name }) => name).join(', ')).toBe(names);
});

// For `AbC` both parts are active, so the exact barcode decides; for `ecr-1` the active part comes
// before the inactive one.
it.each([
  [' AbC ', 'Écran 50%'],
  ['abc', 'Batterie'],
  ['ecr-1', 'Écran 50%'],
  ['OLD-1', 'Ancien'],
  ['0885909950805', 'Câble'],
  ['', undefined],
])('finds a part by the code “%s”', async (code, name) => {
  expect((await findPartByCode(db, viewer, code))?.name).toBe(name);
});

// A chosen part is skipped among the suggestions, but an exact code such as `vit-1` still finds
// it.
it.each([
  ['vitre', [], 'Vitre'],
  ['vitre', ['Vitre'], 'Vitre arrière'],
  ['vit-1', ['Vitre arrière'], 'Vitre arrière'],
])('takes for “%s” the first part that is offered beside %j', async (text, chosen, name) => {
  await add('Vitre arrière', { sku: 'vit-1' });
  expect((await findMeantPart(db, viewer, text, { chosen }))?.name).toBe(name);
});

it('shows what a part costs only to who may see it', async () => {
  // The entry `{}` has no brand and is dropped when the models are read.
  await add('Cher', {
    buyPrice: 1,
    avgCost: 2,
    marginBp: 3,
    partCategoryId: 'c',
    compatibleModels: '[{},{"brand":"Iris"}]',
  });
  // The empty Arabic name is ignored, so the French one serves for all three languages.
  await db.run(someRow(partCategories, { id: 'c', name: '{"fr":"Écrans","ar":""}' }));
  expect(await readPart(db, viewer, 'Cher')).toMatchObject({
    buyPrice: 1,
    avgCost: 2,
    marginBp: 3,
    compatibleModels: [{ brand: 'Iris', model: '' }],
    category: { fr: 'Écrans', en: 'Écrans', ar: 'Écrans' },
  });
  expect(await readPart(db, { ...viewer, seesCosts: false }, 'Cher')).toMatchObject({
    buyPrice: null,
    avgCost: null,
    marginBp: null,
  });
});

it('reads a category that has no translations', () => {
  expect(categoryName('Écrans')).toEqual({ fr: 'Écrans', en: 'Écrans', ar: 'Écrans' });
});
