/*
 * Exercises the container through small providers: when values are built, rebuilt, announced and
 * released. Each test makes its own container, so the providers declared at the top can be shared:
 * they describe values, while the container holds them. Most chains start from `count`, where a
 * `set` marks dependents as possibly outdated and they are rebuilt only when a watcher or a read
 * needs them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Container } from './container.ts';
import { family, type Live, live, override, service, state } from './provider.ts';

const count = state('count', () => 1);
const doubled = service('doubled', (ref) => ref.watch(count) * 2);

// Runs even after a failed test, so that fake timers do not leak into the next one.
afterEach(() => vi.useRealTimers());

describe('services and states', () => {
  it('builds a service once, when first asked for', () => {
    const build = vi.fn(() => ({}));
    const clock = service('clock', build);
    const container = new Container();
    expect(build).not.toHaveBeenCalled();
    expect(container.read(clock)).toBe(container.read(clock));
    expect(build).toHaveBeenCalledTimes(1);
  });

  // With `count` at 3, `doubled` goes from 2 to 6 but `parity` stays 2, so only 6 is seen. With 4
  // they become 8 and 0, and both are told.
  it('tells watchers at once, and only when the value differs', () => {
    const parity = service('parity', (ref) => ref.watch(doubled) % 4);
    const container = new Container();
    const seen: number[] = [];
    container.listen(doubled, (value) => seen.push(value));
    container.listen(parity, (value) => seen.push(value));
    container.set(count, 3);
    expect(seen).toEqual([6]);
    container.set(count, (current) => current + 1);
    expect(seen).toEqual([6, 8, 0]);
  });

  it('tells nobody who has just left', () => {
    const container = new Container();
    const late = vi.fn();
    // `stop` is declared below, but this only runs on `set`. By then the list of watchers to call
    // has been copied, so the second one must notice for itself that it was removed.
    container.listen(count, () => stop());
    const stop = container.listen(count, late);
    container.set(count, 2);
    expect(late).not.toHaveBeenCalled();
  });

  // The sum goes from 1 + 2 to 2 + 4. A build between the two changes would show up as a third
  // call or as a 4 in `seen`.
  it('builds what depends on two changed values once, from both new ones', () => {
    const build = vi.fn();
    const sum = service('sum', (ref) => {
      build();
      return ref.watch(count) + ref.watch(doubled);
    });
    const container = new Container();
    const seen: number[] = [];
    container.listen(sum, (value) => seen.push(value));
    container.set(count, 2);
    expect(seen).toEqual([6]);
    expect(build).toHaveBeenCalledTimes(2);
  });

  // The failure is kept like a value. `count` was watched before the throw, so its change still
  // leads to a new build.
  it('throws what a build threw until something it depends on changes', () => {
    const strict = service('strict', (ref) => {
      if (ref.watch(count) === 1) throw new Error('not yet');
      return 'ready';
    });
    const container = new Container();
    expect(() => container.read(strict)).toThrow('not yet');
    container.set(count, 2);
    expect(container.read(strict)).toBe('ready');
  });

  it('refuses two providers of one name', () => {
    const container = new Container();
    container.read(count);
    expect(() => container.read(state('count', () => 5))).toThrow('Two providers are named count');
  });
});

describe('live values', () => {
  it('keep their last data while they reload and after a failure', async () => {
    const source = live('source', (ref) => {
      const current = ref.watch(count);
      return current === 3 ? Promise.reject(new Error('offline')) : Promise.resolve(current);
    });
    const noteFailure = vi.fn();
    const container = new Container([], noteFailure);
    const seen: Live<number>[] = [];
    container.listen(source, (value) => seen.push(value));
    // `load` builds a copy of its own and discards it once it has settled, so it adds nothing to
    // `seen`.
    expect(await container.load(source)).toBe(1);
    container.set(count, 2);
    await expect.poll(() => seen.at(-1)).toEqual({ status: 'data', data: 2 });
    container.set(count, 3);
    await expect.poll(() => seen.at(-1)).toMatchObject({ status: 'error', data: 2 });
    // The first `loading` is missing because `listen` does not report the value present when it
    // starts.
    expect(seen.map(({ status }) => status)).toEqual(['data', 'loading', 'data', 'loading', 'error']);
    expect(seen[1]).toEqual({ status: 'loading', data: 1 });
    expect(noteFailure.mock.calls).toEqual([[new Error('offline')]]);
  });

  // The watched node still holds 1 after `stored` changes, as nothing tells it to reload. The
  // second `load` gets 2 because it calls the build again.
  it('are loaded as they are now, though a screen may show them a change behind', async () => {
    let stored = 1;
    const balance = live('balance', () => Promise.resolve(stored));
    const container = new Container();
    container.listen(balance, () => {});
    expect(await container.load(balance)).toBe(1);
    stored = 2;
    expect(await container.load(balance)).toBe(2);
  });

  it('have their first value at once when the stream gives it at once', () => {
    const now = live<string>('now', () => (emit) => {
      emit('here');
      return () => {};
    });
    expect(new Container().read(now)).toEqual({ status: 'data', data: 'here' });
  });

  it('stop soon after their last watcher, and start again for the next', () => {
    vi.useFakeTimers();
    const stop = vi.fn();
    const start = vi.fn(() => stop);
    const ticks = live('ticks', () => start);
    const container = new Container();
    // Leaving at once only starts the linger timer. The next `listen` clears it, so the same run
    // continues and `start` is called once.
    container.listen(ticks, () => {})();
    container.listen(ticks, () => {})();
    expect(start).toHaveBeenCalledTimes(1);
    // Lets the linger time pass, which drops the node and calls `stop`. The read below therefore
    // has to build a new one.
    vi.runAllTimers();
    expect(stop).toHaveBeenCalledTimes(1);
    container.read(ticks);
    expect(start).toHaveBeenCalledTimes(2);
  });
});

describe('families', () => {
  const greeting = family((person: { name: string; formal?: boolean }) =>
    service('greeting', () => ({ text: `${person.formal ? 'Bonjour' : 'Salut'} ${person.name}` })),
  );

  // The build returns a new object each time, so `toBe` proves that the member was reused,
  // whatever the order of the keys.
  it('give equal arguments the same member', () => {
    const container = new Container();
    const first = container.read(greeting({ name: 'Amel', formal: true }));
    expect(container.read(greeting({ formal: true, name: 'Amel' }))).toBe(first);
    expect(container.read(greeting({ name: 'Amel' })).text).toBe('Salut Amel');
  });

  // The override is looked up by the family, and its build gets the member's argument as second
  // parameter.
  it('can be overridden whole', () => {
    const container = new Container([override(greeting, (_ref, { name }) => ({ text: name }))]);
    expect(container.read(greeting({ name: 'Amel' })).text).toBe('Amel');
  });
});

it('overrides one provider for everything that depends on it', () => {
  expect(new Container([override(count, () => 21)]).read(doubled)).toBe(42);
});

it('releases everything when disposed, what was built last first', async () => {
  const released: string[] = [];
  const file = service('file', (ref) => void ref.onDispose(() => released.push('file')));
  const reader = service('reader', (ref) => {
    ref.read(file);
    ref.onDispose(() => released.push('reader'));
  });
  const container = new Container();
  // Release goes backwards through the order in which providers were first asked for. Reading only
  // `reader` would put `file` after it and so release `file` first.
  container.read(file);
  container.read(reader);
  await container.dispose();
  expect(released).toEqual(['reader', 'file']);
  expect(() => container.read(reader)).toThrow('disposed');
});

// `doubled` is first built while `worker` is being released. The container refuses new providers
// only once nothing is left to release.
it('lets a service finish its work with others, also those that it asks for only then', async () => {
  const finished: number[] = [];
  const worker = service('worker', (ref) => void ref.onDispose(() => finished.push(ref.read(doubled))));
  const container = new Container();
  container.read(worker);
  await container.dispose();
  expect(finished).toEqual([2]);
});
