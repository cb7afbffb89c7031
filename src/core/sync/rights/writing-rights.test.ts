import { expect, it } from 'vitest';
import { syncedTables } from '#core/db/schema.ts';
import { writingRights } from './writing-rights.ts';

it('says for each change that devices may send whom the app offers it to', () => {
  const unsaid = syncedTables.flatMap(({ name, sync }) =>
    sync.operations.filter((op) => !writingRights.get(name)?.[op]).map((op) => `${op} ${name}`),
  );
  expect(unsaid).toEqual([]);
});
