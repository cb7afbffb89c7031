import { expect, it } from 'vitest';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { nestWaiting, type RefusedChange } from './refused-changes.ts';

/** `'b blocked a'` waits for a first of all. */
function change(written: string) {
  const [opId = '', state = '', dependsOn = null] = written.split(' ');
  const operation = { opId, state, dependsOn } as OutboxOperation;
  return { operation, label: undefined, caseId: undefined, isDeleted: false };
}

const outline = (changes: readonly RefusedChange[]): string =>
  changes
    .map(({ operation, waiting }) => operation.opId + (waiting.length > 0 ? `(${outline(waiting)})` : ''))
    .join(' ');

it.each([
  ['under what it depends on', ['a rejected', 'b blocked a', 'c blocked a'], {}, 'a(b c)'],
  ['in the depth', ['a rejected', 'b blocked a', 'c blocked b'], {}, 'a(b(c))'],
  [
    'under the first parent that is listed',
    ['x rejected', 'y rejected', 'b blocked gone'],
    { b: ['gone', 'x', 'y'] },
    'x(b) y',
  ],
  ['by itself when nothing of that is listed', ['b blocked gone'], {}, 'b'],
  ['by itself when it was refused too', ['a rejected', 'b conflict a'], {}, 'a b'],
])('lists a change %s', (_where, written, parents, expected) => {
  expect(outline(nestWaiting(written.map(change), new Map(Object.entries(parents))))).toBe(expected);
});
