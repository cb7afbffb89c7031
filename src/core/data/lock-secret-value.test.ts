/*
 * Checks that a lock secret shows its text only through `reveal`, and that `sameValue` compares
 * two secrets by their text.
 */
import { inspect } from 'node:util';
import { expect, it } from 'vitest';
import { LockSecretValue } from './lock-secret-value.ts';
import { sameValue } from './same-value.ts';

const secret = new LockSecretValue('2580');

it('gives its text to who asks for it, and to nothing that prints', () => {
  expect(secret.reveal()).toBe('2580');
  expect(`${secret}`).toBe('LockSecretValue([redacted])');
  const row = { caseItemId: 'item-1', secretValue: secret };
  // `showHidden` makes `inspect` list non-enumerable properties too, so hiding the text in one
  // would fail here.
  expect(JSON.stringify(row) + inspect(row, { showHidden: true, depth: 9 })).not.toContain('2580');
});

it('equals another secret of the same text', () => {
  expect(sameValue(secret, new LockSecretValue('2580'))).toBe(true);
  expect(sameValue(secret, new LockSecretValue('2581'))).toBe(false);
});
