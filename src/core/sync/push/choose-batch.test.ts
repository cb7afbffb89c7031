/*
 * Checks which waiting operations chooseBatch picks, in what order, and where it ends a batch.
 * Operations are written as short lines of text, which a helper turns into the queue, its parents
 * and an empty set of begun groups, so no database is needed. The table covers what may travel and
 * what is held back; the tests after it cover begun groups and the limits on count and size.
 */
import { expect, it } from 'vitest';
import type { OutboxOperation } from '../outbox.ts';
import { chooseBatch } from './choose-batch.ts';

/** Describes operations as "name: op entity group < parents": `'b: create cases g < a'`. */
function operations(...written: readonly string[]) {
  const parents = new Map<string, Set<string>>();
  const pending = written.map((line): OutboxOperation => {
    // A line without a group leaves `groupId` undefined, which the default turns into null.
    // `actionsOf` tests for null only, so two neighbours with undefined would merge into one
    // action.
    const [, opId = '', op = '', entity = '', groupId = null, parent] =
      /^(\w+): (\w+) (\w+)(?: (\w+))?(?: < (\w+))?$/.exec(line) ?? [];
    if (parent) parents.set(opId, new Set([parent]));
    return { opId, op, entity, groupId, entityId: opId, changes: '{}', meta: null } as OutboxOperation;
  });
  return { pending, parents, begunGroups: new Set<string>() };
}

const names = (batch: readonly OutboxOperation[] = []) => batch.map(({ opId }) => opId).join(' ');

it.each([
  ['changes in their order', ['a: update customers', 'b: create cases', 'c: delete customers'], 'a b c'],
  ['what no table holds', ['a: create audit_events'], 'a'],
  ['a supplier, which needs a connection, never', ['a: create suppliers', 'b: update customers'], 'b'],
  ['a sale with its lines', ['a: create sales g', 'b: create sale_lines g < a'], 'a b'],
  ['a changed quote with its lines', ['a: delete quote_lines g', 'b: update quotes g'], 'a b'],
  ['a repair with its devices', ['a: update cases g', 'b: update case_items g'], 'a b'],
  ['no part of an action without the others', ['a: update customers g', 'b: create suppliers g'], ''],
  [
    'nothing ahead of what it builds on, nor the rest of its action',
    ['a: create suppliers', 'b: create parts g < a', 'c: create customers g', 'd: update cases < c'],
    '',
  ],
])('sends %s', (_what, written, expected) => {
  const { pending, ...situation } = operations(...written);
  expect(names(chooseBatch(pending, situation))).toBe(expected);
});

it('sends the lines of a sale too that an earlier batch had no room for', () => {
  const { pending, parents } = operations('a: create sale_lines g');
  expect(names(chooseBatch(pending, { parents, begunGroups: new Set(['g']) }))).toBe('a');
});

it('ends a batch at 200 operations or half a megabyte, where an action ends, and sends a larger one alone', () => {
  const many = (count: number, of: string) => Array.from({ length: count }, (_, n) => `${of[0]}${n}: ${of}`);
  const { pending, ...situation } = operations(
    ...many(150, 'update customers'),
    ...many(250, 'create cases g'),
  );
  expect(chooseBatch(pending, situation)).toHaveLength(150);
  // The 250 cases share a group and so form one action. With nothing before it in the batch it
  // goes whole, past the limit of 200, unless `inParts` cuts it.
  expect(chooseBatch(pending.slice(150), situation)).toHaveLength(250);
  expect(chooseBatch(pending.slice(150), { ...situation, inParts: true })).toHaveLength(200);
  // With the overhead each operation counts 100,400 characters: five make 502,000, and a sixth
  // would pass 524,288.
  const large = pending.map((operation) => ({ ...operation, changes: 'x'.repeat(100_000) }));
  expect(chooseBatch(large, situation)).toHaveLength(5);
  const huge = [{ ...pending[0]!, changes: 'x'.repeat(600_000) }, ...pending];
  expect(chooseBatch(huge, situation)).toHaveLength(1);
});
