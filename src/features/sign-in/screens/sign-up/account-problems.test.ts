/*
 * Runs accountProblems over a table of cases and compares the names of the fields that have a
 * problem. Each row lays a few fields over one valid account, which has a PIN and no password, and
 * says whether the password is required.
 */
import { expect, it } from 'vitest';
import { accountProblems, type NewAccount } from './account-problems.ts';

const account: NewAccount = {
  name: 'Yacine',
  shop_name: 'Phone Kouba',
  password: '',
  usePin: true,
  pin: '1397',
  pinConfirmation: '1397',
};

it.each<[string, Partial<NewAccount>, needsPassword: boolean, fields: string[]]>([
  ['a PIN is enough', {}, false, []],
  ['unless the number is not proved', {}, true, ['password']],
  ['a password that is typed must be good', { password: '12345678' }, false, ['password']],
  [
    'names are neither blank nor endless',
    { name: ' Y ', shop_name: 'x'.repeat(81) },
    false,
    ['name', 'shop_name'],
  ],
  ['the PINs must be the same', { pinConfirmation: '1398' }, false, ['pinConfirmation']],
  ['a PIN must not be the first guess', { pin: '1234' }, false, ['pin']],
  ['a PIN that is not wanted does not count', { usePin: false, pin: '1' }, false, []],
])('%s', (_name, typed, needsPassword, fields) => {
  const problems = accountProblems({ ...account, ...typed }, needsPassword);
  // accountProblems keeps a key with undefined for a good field, so those are dropped before
  // comparing.
  expect(Object.entries(problems).flatMap(([field, problem]) => (problem ? [field] : []))).toEqual(fields);
});
