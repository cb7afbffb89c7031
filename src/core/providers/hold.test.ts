import { afterEach, expect, it, vi } from 'vitest';
import { Container } from './container.ts';
import { Hold } from './hold.ts';
import { family, live } from './provider.ts';

afterEach(() => void vi.useRealTimers());

it('keeps what a page watches when it is hidden, not what it watched before', () => {
  vi.useFakeTimers();
  const running = new Set<string>();
  const search = family((words: string) =>
    live('search', () => {
      running.add(words);
      return () => () => running.delete(words);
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
  const release = hold.keep(container);
  leave();
  vi.advanceTimersByTime(60_000);
  expect([...running]).toEqual(['screen']);

  release();
  vi.advanceTimersByTime(60_000);
  expect([...running]).toEqual([]);
});
