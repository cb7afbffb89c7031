/*
 * Checks that a clock from before 2026 is shifted to the last sync, while any later time is taken
 * as shown.
 */
import { expect, it } from 'vitest';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { DAY, HOUR, MINUTE } from '#core/time/durations.ts';
import { lastingClock } from './lasting-clock.ts';
import { testShop } from './testing/test-shop.ts';

it('goes on from the last sync while the clock shows a year before there was an app, and until it is set', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  shop.pass(9 * HOUR);
  await counter.read(syncEngineProvider).requestSync();
  const { database, now } = shop.context;
  const lastSync = now();

  let shown = Date.UTC(2015, 0, 1);
  // The shift is worked out once, here, so the readings below move along with `shown`.
  const clock = await lastingClock(database, () => shown);
  expect(clock()).toBe(lastSync);
  shown += 5 * MINUTE;
  expect(clock()).toBe(lastSync + 5 * MINUTE);
  shown = lastSync + 14 * HOUR;
  expect(clock()).toBe(shown);
  // It had been ahead, also when the shop was founded, and somebody has corrected it.
  shown = lastSync - 30 * DAY;
  // Earlier than the last sync, but not before 2026, so nothing is added.
  expect(clock()).toBe(shown);
});
