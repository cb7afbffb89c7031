/*
 * Plays sequences of key presses and releases to a fresh `WedgeReader` on an invented clock and
 * compares the codes it returns. `read` turns each step into a `press`, a `release` or a longer
 * gap, so a row of the table describes both keys and timing. Keys stay held unless a `^` step lets
 * them go, which is why most rows need four characters before Enter.
 */
import { expect, it } from 'vitest';
import { WedgeReader } from './wedge-reader.ts';

/**
 * Presses keys one after another, 10 ms apart unless a number says otherwise, and gives the codes that were read. A `^` lets go
 * of a key: `^1`.
 */
function read(...steps: (string | number)[]) {
  const reader = new WedgeReader();
  const codes: string[] = [];
  let now = 5000;
  let gap = 10;
  for (const step of steps) {
    if (typeof step === 'number') {
      gap = step;
      continue;
    }
    if (/^\^./.test(step)) {
      reader.release({ code: step.slice(1) });
      continue;
    }
    // Only presses move the clock; a release happens at the time of the press before it.
    now += gap;
    // A number holds for one press, then the gap is 10 ms again.
    gap = 10;
    const code = reader.press({ key: step, code: step, shiftKey: false, timeStamp: now });
    if (code !== undefined) codes.push(code);
  }
  return codes;
}

// The reader rounds gaps down before comparing them with 35: 35.9 counts as 35 and keeps the code
// together, while 36 starts anew.
it.each([
  ['a code and Enter', ['M', 'N', 'T', '1', 'Enter'], ['MNT1']],
  ['keys that write two letters', ['لا', 'لإ', '1', '2', 'Enter'], ['لالإ12']],
  ['two codes', ['1', '2', '3', '4', 'Enter', 700, '5', '6', '7', '8', 'Enter'], ['1234', '5678']],
  ['three characters are no code', ['1', '2', '3', 'Enter'], []],
  ['a short code, whose keys are let go at once', ['1', '^1', '2', '^2', 'Enter', '^Enter'], ['12']],
  ['three characters that somebody types, rolling over the keys', ['1', '2', '^1', '3', '^2', 'Enter'], []],
  ['a key that somebody presses during a scan', ['1', '2', 'Escape', '3', '4', 'Enter'], ['1234']],
  ['a name and a password that a program fills in', ['a', 'm', 'e', 'l', 'Tab', '1', 'Enter'], []],
  ['nor do they begin the next one', ['1', '2', '3', 'Enter', '4', 'Enter'], []],
  ['the shift key of a capital letter', ['Shift', 'R', 'Shift', 'E', 'p', '-', '7', 'Enter'], ['REp-7']],
  ['a line break that is not the Enter key', ['1', '2', '\n', '3', '\r', '4', 'Enter'], ['1234']],
  ['gaps just short enough', ['1', 35.9, '2', 35.9, '3', 35.9, '4', 35.9, 'Enter'], ['1234']],
  ['someone who types', ['1', 36, '2', 36, '3', 36, '4', 36, 'Enter'], []],
  ['a late Enter', ['1', '2', '3', '4', 36, 'Enter'], []],
  ['a letter typed before the scan', ['x', 200, '1', '2', '3', '4', 'Enter'], ['1234']],
])('%s', (_case, steps, codes) => {
  expect(read(...steps)).toEqual(codes);
});
