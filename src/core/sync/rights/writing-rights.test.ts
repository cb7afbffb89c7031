/*
 * Compares the writing rights with the operations that the schema lets devices send, then passes
 * single changes to `findForbidden` to show how a column without a rule is answered.
 */
import { expect, it } from 'vitest';
import { syncedTables } from '#core/db/schema.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { findForbidden } from './find-forbidden.ts';
import { writingRights } from './writing-rights.ts';

it('says for each change that devices may send whom the app offers it to', () => {
  // Gathers the gaps as text such as `update parts`, so that a failure names all of them at once.
  const unsaid = syncedTables.flatMap(({ name, sync }) =>
    sync.operations.filter((op) => !writingRights.get(name)?.[op]).map((op) => `${op} ${name}`),
  );
  expect(unsaid).toEqual([]);
});

it('keeps a column that came later from everybody, until somebody says who may write it', async () => {
  // `may` grants every permission, so the refusal of `presetKey` below comes from the column and
  // not from a missing right.
  const owner = { userIds: [], may: () => true, highestDiscount: undefined, statusTargets: undefined };
  const operation = {
    entity: partCategories.name,
    entity_id: 'screens',
    op: 'create',
    changes: {},
    meta: null,
  };
  const change = { read: testDatabase(), operation, action: [], before: undefined, writers: owner } as const;
  const answerTo = (values: Record<string, string>) => findForbidden(partCategories, { ...change, values });
  expect(await answerTo({ name: 'Écrans' })).toBeUndefined();
  expect(await answerTo({ presetKey: 'screens' })).toBe('sync_field_not_writable');
});
