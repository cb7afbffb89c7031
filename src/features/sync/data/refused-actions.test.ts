import { expect, it } from 'vitest';
import { actionsAmong } from '#core/sync/issues/actions-to-settle.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { nestWaiting, type RefusedAction } from './refused-actions.ts';

/** Describes an operation: `'b blocked a g'` is operation b, which waits for a and belongs to the action g. */
function operation(written: string): OutboxOperation {
  const [opId, state, dependsOn = null, groupId = null] = written.split(' ');
  return { opId, state, dependsOn, groupId } as OutboxOperation;
}

const outline = (actions: readonly RefusedAction[]): string =>
  actions
    .map(({ operations, waiting }) => {
      const own = operations.map(({ opId }) => opId).join('+');
      return own + (waiting.length > 0 ? `(${outline(waiting)})` : '');
    })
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
  ['with the others of its action', ['a rejected - g', 'b rejected - h', 'c conflict a g'], {}, 'a+c b'],
  [
    'with its action under what another of that waits for',
    ['a rejected', 'b blocked a g', 'c blocked - g'],
    {},
    'a(b+c)',
  ],
])('lists a change %s', (_where, written, parents, expected) => {
  const unknown = { label: undefined, page: undefined, differences: [] };
  const actions = actionsAmong(written.map(operation)).map((operations) => ({
    ...unknown,
    operations,
    main: operations[0]!,
  }));
  expect(outline(nestWaiting(actions, new Map(Object.entries(parents))))).toBe(expected);
});
