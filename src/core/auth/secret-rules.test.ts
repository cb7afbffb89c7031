/*
 * Checks with plain values which passwords and PINs are turned down, how passwords are scored and
 * what a run of wrong PINs leads to.
 */
import { expect, it } from 'vitest';
import { passwordProblem } from './password-problem.ts';
import { passwordScore } from './password-score.ts';
import { afterWrongPins, pinProblem } from './pin-rules.ts';

it.each([
  ['Atel13r', 'short'],
  ['abABabAB', 'repetitive'],
  ['QWERTYUI', 'sequence'],
  ['98765432', 'sequence'],
  ['atelier 2026', undefined],
])('takes no password that is guessed first: %s', (password, problem) => {
  expect(passwordProblem(password)).toBe(problem);
});

it.each([
  ['', 0],
  ['azertyui', 1],
  ['abcdefg123', 2],
  ['Abcdefg1234', 3],
  ['Abcdefg1234!', 4],
])('says how good a password is: %s', (password, score) => {
  expect(passwordScore(password)).toBe(score);
});

// A PIN is simple if the step between neighbouring digits is the same throughout and is 0, 1 or
// -1. So 1357 passes, as its steps are 2, and 1124 passes with the steps 0, 1 and 2.
it.each([
  ['123', 'form'],
  ['12a4', 'form'],
  ['1234567', 'form'],
  ['7777', 'simple'],
  ['3456', 'simple'],
  ['987654', 'simple'],
  ['1357', undefined],
  ['1124', undefined],
])('takes no PIN that is guessed first: %s', (pin, problem) => {
  expect(pinProblem(pin)).toBe(problem);
});

// Pauses come at 5 and 8 failures and the end at 10. The attempts left count down to the next of
// these: 6 failures leave 8 - 6 = 2.
it('slows down whoever tries PINs, then stops them', () => {
  const steps = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11].map(afterWrongPins);
  expect(steps).toEqual([
    ...[4, 3, 2, 1].map((attemptsLeft) => ({ attemptsLeft })),
    { lockedFor: 30 },
    ...[2, 1].map((attemptsLeft) => ({ attemptsLeft })),
    { lockedFor: 300 },
    { attemptsLeft: 1 },
    'off',
    'off',
  ]);
});
