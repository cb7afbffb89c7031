/*
 * Checks on a fake clock when a `Delay` runs its function, and with which arguments.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Delay } from './delay.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function delayOf300() {
  const ran: string[] = [];
  return { ran, delay: new Delay((text: string) => ran.push(text), 300) };
}

it('runs once, for the last call', () => {
  const { ran, delay } = delayOf300();
  delay.start('é');
  vi.advanceTimersByTime(299);
  // Moves the due time from 300 to 599 ms. The next 299 ms end at 598, so the last single
  // millisecond decides.
  delay.start('écran');
  vi.advanceTimersByTime(299);
  expect(ran).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(ran).toEqual(['écran']);
});

it('runs at once when told to finish, and only what is still due', () => {
  const { ran, delay } = delayOf300();
  delay.start('draft');
  delay.finish();
  delay.finish();
  delay.start('dropped');
  delay.cancel();
  // Would also fire a timer that `finish` or `cancel` had left behind.
  vi.runAllTimers();
  expect(ran).toEqual(['draft']);
});

it('goes on after a pause, which counts as time too', () => {
  const { ran, delay } = delayOf300();
  delay.start('notice');
  vi.advanceTimersByTime(100);
  delay.pause();
  vi.advanceTimersByTime(1000);
  expect(ran).toEqual([]);
  // The call was due at 300 ms and it is now 1100, so the remaining time is negative and the timer
  // fires without further waiting.
  delay.resume();
  vi.advanceTimersByTime(0);
  expect(ran).toEqual(['notice']);
});
