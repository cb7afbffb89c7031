/*
 * Uses a Hold as the React layer does: each watcher subscribes to the container and reports to
 * `watching`, and ends both together. The tests then look at which providers outlive their
 * watchers. A provider is dropped only some time after its last subscription, so fake time is
 * moved on before each check. The first test has a single page, the second has two pages inside a
 * shell that is itself covered and uncovered.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Container } from './container.ts';
import { Hold } from './hold.ts';
import { family, live, state } from './provider.ts';

afterEach(() => void vi.useRealTimers());

it('keeps what a page watches when it is hidden, not what it watched before', () => {
  vi.useFakeTimers();
  // An entry exists exactly as long as its stream runs, so the keys tell which searches are still
  // alive.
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

  // Begins and ends at once, which brings its count in the hold back to zero, so the later `keep`
  // passes it over.
  watch('scr')();
  const leave = watch('screen');
  expect(running.get('screen')?.()).toBe(false);
  // Has to come before `leave`, which empties the list that `keep` copies from.
  const release = hold.keep(container);
  leave();
  vi.advanceTimersByTime(60_000);
  expect([...running.keys()]).toEqual(['screen']);
  expect(running.get('screen')?.()).toBe(true);

  release();
  vi.advanceTimersByTime(60_000);
  expect([...running.keys()]).toEqual([]);
});

it('keeps what was chosen on pages that are covered by another, shown and hidden ones, and leaves their data', async () => {
  // Only the timeouts are faked, so the microtask that `keep` leaves for its release still runs by
  // itself.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const container = new Container();
  let reading = 0;
  const rows = live('rows', () => () => {
    reading++;
    return () => void reading--;
  });
  // A state stays as long as its container by default. With `whileWatched` it can be lost, so what
  // survives here is due to the holds.
  const filters = ['seen', 'hidden'].map((name) => state(name, () => '', { whileWatched: true }));
  const shell = new Hold();
  const pages = filters.map((filter) => {
    const hold = new Hold(shell);
    const watch = () => {
      const ends = [filter, rows].flatMap((one) => [container.subscribe(one, () => {}), hold.watching(one)]);
      return () => ends.map((end) => end());
    };
    const leave = watch();
    container.set(filter, 'amine');
    return { hold, watch, leave };
  });
  const [seen, hidden] = pages as [(typeof pages)[0], (typeof pages)[0]];
  const typed = () => filters.map((filter) => container.read(filter));
  // Lets the microtask of a release run first, then gives unwatched providers time to be dropped.
  const pass = async () => {
    await Promise.resolve();
    vi.advanceTimersByTime(60_000);
  };

  // Notes the chosen filter while it is still watched. `keep` needs that note further down, when
  // this page has no watchers left.
  hidden.hold.hiding();
  let release = hidden.hold.keep(container);
  hidden.leave();
  await pass();

  // A form covers the shell. React ends the effects inside before it begins those around them.
  seen.hold.hiding();
  release();
  const uncover = shell.keep(container);
  seen.leave();
  await pass();
  expect(typed()).toEqual(['amine', 'amine']);
  // Live providers are not reported to the shell, so covering it ends both pages' use of the rows.
  expect(reading).toBe(0);

  uncover();
  release = hidden.hold.keep(container);
  seen.watch();
  await pass();
  expect(typed()).toEqual(['amine', 'amine']);
  release();
  await pass();
  // The first page watches its filter again. The second lost its last subscription with the
  // release, so its filter is built anew.
  expect(typed()).toEqual(['amine', '']);
});
