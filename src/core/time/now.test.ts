/*
 * Drives the minute clock and the day derived from it with fake timers, across a midnight in
 * Algiers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { nowProvider, todayProvider } from './now.ts';
import { shopZoneProvider } from './zone.ts';

// 23:58:30 in Algiers: the next minute is 30 seconds away, midnight 90.
beforeEach(() => void vi.useFakeTimers({ now: Date.parse('2026-03-31T22:58:30Z') }));
afterEach(() => void vi.useRealTimers());

it("moves on with each minute, and to the next day at the shop's midnight", async () => {
  const container = new Container([override(shopZoneProvider, () => 'Africa/Algiers')]);
  const minutes: string[] = [];
  const days: string[] = [];
  container.listen(nowProvider, (now) => minutes.push(new Date(now).toISOString().slice(11, 19)));
  container.listen(todayProvider, (today) => days.push(today));
  vi.advanceTimersByTime(29_000);
  expect(minutes).toEqual([]);
  vi.advanceTimersByTime(61_000);
  expect(minutes).toEqual(['22:59:00', '23:00:00']);
  // Two ticks but one entry: the first left the day unchanged.
  expect(days).toEqual(['2026-04-01']);
  await container.dispose();
  // Each tick arms the next timer, so disposal has to clear the pending one.
  expect(vi.getTimerCount()).toBe(0);
});
