/*
 * Checks that `readTime` turns the accepted spellings, Arabic digits included, into `HH:MM` and
 * gives `undefined` for anything else.
 */
import { expect, it } from 'vitest';
import { readTime } from './read-time.ts';

it.each([
  ['18:30', '18:30'],
  ['18h30', '18:30'],
  ['1830', '18:30'],
  ['930', '09:30'],
  ['9', '09:00'],
  ['0:05', '00:05'],
  ['١٨:٣٠', '18:30'],
  ['24:00', undefined],
  ['12:60', undefined],
  ['12:3', undefined],
  ['', undefined],
  ['midi', undefined],
])('reads %j as %s', (text, time) => {
  expect(readTime(text)).toBe(time);
});
