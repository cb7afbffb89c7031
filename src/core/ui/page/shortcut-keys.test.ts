/*
 * Checks the names that `keysOf` gives to key presses.
 */
import { expect, it } from 'vitest';
import { keysOf } from './shortcut-keys.ts';

const free = { ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };

// A Latin letter counts as typed, so `a` on `KeyQ` is `Ctrl+A`; the Arabic letter falls back to
// its position, `KeyS`, and gives `Ctrl+S`.
it.each([
  ['Ctrl+S', { key: 's', code: 'KeyS', ctrlKey: true }],
  ['Ctrl+S', { key: 'S', code: 'KeyS', ctrlKey: true }],
  ['Ctrl+S', { key: 's', code: 'KeyS', metaKey: true }],
  ['Ctrl+S', { key: 'س', code: 'KeyS', ctrlKey: true }],
  ['Ctrl+A', { key: 'a', code: 'KeyQ', ctrlKey: true }],
  ['Ctrl+Enter', { key: 'Enter', code: 'NumpadEnter', ctrlKey: true }],
  ['Ctrl+Shift+S', { key: 'S', code: 'KeyS', ctrlKey: true, shiftKey: true }],
  ['Shift+F9', { key: 'F9', code: 'F9', shiftKey: true }],
  ['Escape', { key: 'Escape', code: 'Escape' }],
])('calls it %s', (keys, press) => {
  // `press` is spread last, so its modifiers replace the false ones.
  expect(keysOf({ ...free, ...press })).toBe(keys);
});
