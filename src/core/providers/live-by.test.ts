/*
 * Runs `liveBy` in a real container, with a plain state as the owner so that a test can change it
 * by setting it. Some tests only load a value, others also listen, as a provider that is being
 * watched is refreshed under different conditions from one that nobody uses.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Container } from './container.ts';
import { liveBy } from './live-by.ts';
import { family, service, state } from './provider.ts';

const shop = state<string | undefined>('shop', () => 'amel');
/**
 * Both members pass the same name, so the argument has to tell them apart: the inner keys are
 * `amel` with `1` and `amel` with `2`.
 */
const repair = family((id: string) => liveBy('repair', shop, 'nobody', async (_, owner) => `${owner} ${id}`));

afterEach(() => vi.useRealTimers());

it('keeps the members of a family apart, and the values of one owner from the next', async () => {
  const container = new Container();
  expect(await Promise.all([container.load(repair('1')), container.load(repair('2'))])).toEqual([
    'amel 1',
    'amel 2',
  ]);
  container.set(shop, 'karim');
  // The new owner has its own inner provider, which starts without data. Carrying over `amel 1`
  // would fail here.
  expect(container.read(repair('1'))).toEqual({ status: 'loading' });
  expect(await container.load(repair('1'))).toBe('karim 1');
  container.set(shop, undefined);
  // Without an owner nothing is built, so the value is there at once, without loading.
  expect(container.read(repair('1'))).toEqual({ status: 'data', data: 'nobody' });
});

it('is read anew after a refresh, however long ago somebody watched it', async () => {
  vi.useFakeTimers();
  let stored = 0;
  const stock = liveBy('stock', shop, -1, async () => stored);
  const container = new Container();
  // The pauses vary how long the value has been unwatched at each refresh. `stored` rises every
  // round, so the fifth load must give 4, and any older value shows up as a smaller number.
  for (const wait of [0, 400, 600, 900, 1100]) {
    expect(await container.load(stock)).toBe(stored);
    await vi.advanceTimersByTimeAsync(wait);
    stored++;
    container.refresh(stock);
  }
});

it('is loaded as it is now, though a screen may show it a change behind', async () => {
  let stored = 1;
  const balance = liveBy('balance', shop, 0, async () => stored);
  const container = new Container();
  // Keeps the first value in use, so the second load meets a provider that already has data.
  // Nothing announces the change to 2.
  container.listen(balance, () => {});
  expect(await container.load(balance)).toBe(1);
  stored = 2;
  expect(await container.load(balance)).toBe(2);
});

it.each(['itself', 'what is made of it'])(
  'is read once for each refresh of %s while a screen shows it',
  async (refreshed) => {
    let reads = 0;
    const team = liveBy('team', shop, 0, async () => ++reads);
    const members = service('members', (ref) => ref.watch(team), { whileWatched: true });
    const container = new Container();
    container.listen(members, () => {});
    await vi.waitFor(() => expect(container.read(members)).toMatchObject({ data: 1 }));
    container.refresh(refreshed === 'itself' ? team : members);
    await vi.waitFor(() => expect(container.read(members)).toEqual({ status: 'data', data: 2 }));
    // One read for the start and one for the refresh. A third would mean that the refresh went
    // through both providers separately.
    expect(reads).toBe(2);
  },
);
