import { afterEach, expect, it, vi } from 'vitest';
import { Container } from './container.ts';
import { Hold } from './hold.ts';
import { family, live } from './provider.ts';

afterEach(() => void vi.useRealTimers());

it('keeps what a page watches when it is hidden, not what it watched before', () => {
  vi.useFakeTimers();
  const running = new Map<string, (() => boolean) | undefined>();
  const search = family((words: string) =>
    live('search', () => (_emit, _fail, isHidden) => {
      running.set(words, isHidden);
      return () => running.delete(words);
    }),
  );
  const container = new Container();
  const hold = new Hold();
  const watch = (words: string) => {
    const ends = [container.subscribe(search(words), () => {}), hold.watching(search(words))];
    return () => ends.map((end) => end());
  };

  watch('scr')();
  const leave = watch('screen');
  expect(running.get('screen')?.()).toBe(false);
  const release = hold.keep(container);
  leave();
  vi.advanceTimersByTime(60_000);
  expect([...running.keys()]).toEqual(['screen']);
  expect(running.get('screen')?.()).toBe(true);

  release();
  vi.advanceTimersByTime(60_000);
  expect([...running.keys()]).toEqual([]);
});
