/*
 * Checks that a hidden query which becomes visible starts while a long one is still running, and
 * that one which stays hidden waits for its end.
 */
import { expect, it } from 'vitest';
import { VisibleFirst } from './visible-first.ts';

it('has nobody who opens a page wait for a long read of another, hidden one', async () => {
  const order = new VisibleFirst();
  const read: string[] = [];
  let isOpen = false;
  let end = () => {};
  const report = order.run(
    () => true,
    () => {
      read.push('report');
      return new Promise<void>((resolve) => {
        end = resolve;
      });
    },
  );
  // Both start out hidden and queue up behind the report. Opening the page changes what its
  // `isHidden` answers, which is asked again at each look.
  const waiting = ['page', 'other'].map((name) =>
    order.run(
      () => name === 'other' || !isOpen,
      async () => read.push(name),
    ),
  );
  await expect.poll(() => read).toEqual(['report']);
  isOpen = true;
  await expect.poll(() => read).toEqual(['report', 'page']);
  end();
  await Promise.all([report, ...waiting]);
  expect(read).toEqual(['report', 'page', 'other']);
});
