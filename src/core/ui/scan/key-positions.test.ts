/*
 * Feeds whole scans to `meantByKeys`, written as compact lists of keys, and compares the code that
 * comes out. The cases cover scanners and computers with different keyboard layouts, and texts
 * that must stay as typed.
 */
import { expect, it } from 'vitest';
import { meantByKeys } from './key-positions.ts';

// Each key with the character that the computer writes for it. A + stands for Shift.
it.each([
  ['an American scanner, French', "+KeyM=? +KeyN=N +KeyT=T Minus=) Digit0=à Digit4=' Digit2=é", 'MNT-042'],
  ['digits that write only signs in French', 'Digit1=& Digit6=- Digit8=_ Digit1=&', '1681'],
  ['an American scanner, Arabic', '+KeyM=’ +KeyN=آ +KeyT=لإ Minus=- Digit4=4', 'MNT-4'],
  ['a French scanner, Arabic', '+Semicolon=: +KeyN=آ +KeyT=لإ Digit6=6 +Digit4=$', 'MNT-4'],
  ['a French scanner, French', '+KeyQ=A +Digit1=1 Equal== +Digit2=2', 'A1=2'],
  ['what AltGr writes in French', '+KeyQ=A Digit3=# +Digit1=1', 'A#1'],
  ['a scanner that agrees with the computer', '+KeyA=A Digit1=1 +Digit4=$ Minus=-', 'A1$-'],
  ['keys that no code is made of', 'Numpad1=1 Backquote=² KeyA=a', '1²a'],
])('%s', (_case, pressed, code) => {
  // `+KeyM=?` becomes key `?` at position `KeyM` with Shift. In `Equal==`, the first sign
  // separates and the second is the key.
  const presses = pressed.split(' ').map((press) => {
    const [, shift, position = '', key = ''] = /^(\+?)(\w+)=(.+)$/.exec(press) ?? [];
    return { key, code: position, shiftKey: shift !== '' };
  });
  expect(meantByKeys(presses)).toBe(code);
});
