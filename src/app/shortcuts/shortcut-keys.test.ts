/*
 * Tests the timing rules of `ShortcutKeys` without a DOM. Each case feeds a list of keys and
 * pauses to a fresh listener and compares the shortcuts that ran, in order. The time stamps of the
 * keys and the timers of the listener share one fake clock, which moves only when a pause advances
 * it, so the results do not depend on the speed of the machine.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type KeyPress, ShortcutKeys } from './shortcut-keys.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Presses keys such as `Ctrl+p` one after another; a number is a pause in milliseconds. */
function press(
  keys: (string | number)[],
  { typing = false, singleKeys = true, coveredAfter = Infinity } = {},
) {
  const ran: string[] = [];
  // `coveredAfter` counts from here, not from the start of the clock.
  const start = performance.now();
  const listener = new ShortcutKeys({
    isCovered: () => performance.now() - start >= coveredAfter,
    isTyping: () => typing,
    singleKeys: () => singleKeys,
    run: (shortcut) => ran.push(shortcut),
  });
  for (const step of keys) {
    if (typeof step === 'number') vi.advanceTimersByTime(step);
    else listener.press(keyPress(step));
  }
  // Longer than the 100 ms that a single key waits, so the last key's shortcut has run before the
  // result is returned.
  vi.advanceTimersByTime(1000);
  return ran;
}

/**
 * `Shift+N` becomes one press of `N` with `shiftKey` set; the modifier gets no press of its own.
 * For letters the code is real, such as `KeyN`. `/` and F2 get made-up codes such as `KeyF2`,
 * which does no harm, as they are recognized by `key`.
 */
function keyPress(combination: string): KeyPress {
  const key = combination.split('+').at(-1) ?? '';
  const has = (modifier: string) => combination.startsWith(modifier) || combination.includes(`+${modifier}+`);
  return {
    key,
    code: `Key${key.toUpperCase()}`,
    ctrlKey: has('Ctrl'),
    altKey: has('Alt'),
    shiftKey: has('Shift'),
    metaKey: has('Meta'),
    repeat: false,
    timeStamp: performance.now(),
  };
}

// In the scanner case, `4` comes 20 ms after `n` and cancels it, and each later key follows too
// closely to count. In the search case, `/` runs at 100 ms, so `n` at 300 and `o` at 600 fall
// within the 1500 ms that ignore letters, while the second `/` at 900 is exempt.
it.each([
  ['N alone', ['n'], ['newCase']],
  ['Shift+N', ['Shift+N'], []],
  ['what a scanner types', ['n', 20, '4', 20, '2', 20, 'Enter'], []],
  ['G then D', ['g', 800, 'd'], ['goDashboard']],
  ['G, a long pause, then D', ['g', 2000, 'd'], []],
  ['G then another key', ['g', 300, 'x', 300, 'd'], []],
  ['G twice, then C', ['g', 300, 'g', 300, 'c'], ['goCustomers']],
  ['Shift+G then D', ['Shift+G', 300, 'd'], []],
  ['a question mark', ['Shift+?'], ['help']],
  ['search and scan', ['/', 300, 'F2'], ['search', 'scan']],
  [
    'a search that is typed before its field shows',
    ['/', 300, 'n', 300, 'o', 300, '/'],
    ['search', 'search'],
  ],
  ["the browser's own Ctrl+N and Ctrl+F2", ['Ctrl+n', 300, 'Ctrl+F2'], []],
])('%s', (_name, keys, ran) => {
  expect(press(keys)).toEqual(ran);
});

// The pauses of 300 ms let each key count as pressed alone, so only the two settings can hold it
// back. F2 is handled before either is asked.
it('leaves single keys to text fields and to those who turned them off', () => {
  const keys = ['n', 300, 'g', 300, 'd', 300, '?', 300, 'F2'];
  expect(press(keys, { typing: true })).toEqual(['scan']);
  // The help still works, so that its user can turn the shortcuts on again.
  expect(press(keys, { singleKeys: false })).toEqual(['help', 'scan']);
});

it('does nothing when a dialog has opened, even within the tenth of a second that a key waits', () => {
  // Covered from the start, so even F2, which does not wait, is dropped.
  expect(press(['F2'], { coveredAfter: 0 })).toEqual([]);
  // Not covered when `n` is pressed, but covered when its timer fires at 100 ms: the second check
  // stops it.
  expect(press(['n'], { coveredAfter: 50 })).toEqual([]);
});
