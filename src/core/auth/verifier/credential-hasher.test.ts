/*
 * Tests the hasher with the real Argon2 function, run directly without a worker.
 */
import { expect, it } from 'vitest';
import { argon2 } from './argon2.ts';
import { credentialHasher } from './credential-hasher.ts';

const hasher = credentialHasher(argon2);

it('knows the secret again, and no other', async () => {
  const first = await hasher.makeVerifier('2580');
  const second = await hasher.makeVerifier('2580');
  // The 16 bytes of salt take 24 characters in Base64, the 32 bytes of hash 44.
  expect(first).toMatch(/^argon2id\$19456\$2\$1\$.{24}\$.{44}$/);
  expect(second).not.toBe(first);
  expect(await hasher.check('2580', first)).toBe(true);
  expect(await hasher.check('2581', first)).toBe(false);
});

it('takes no verifier of another form, and one of other costs', async () => {
  const verifier = await hasher.makeVerifier('2580');
  // In turn: a seventh part, another scheme, a cost that is no number, and a hash cut from 32 to
  // 30 bytes.
  const changed = [
    `${verifier}$`,
    verifier.replace('argon2id', 'argon2i'),
    verifier.replace('19456', 'many'),
    verifier.replace(/.{4}$/, ''),
  ];
  for (const text of changed) expect(await hasher.check('2580', text), text).toBe(false);
  const salt = new Uint8Array(16);
  // The check takes its costs from the verifier, so older verifiers stay valid when the usual
  // costs change.
  const hash = await argon2({ secret: '2580', salt, memory: 64, iterations: 1, parallelism: 1 });
  const cheap = [
    'argon2id',
    64,
    1,
    1,
    btoa(String.fromCharCode(...salt)),
    btoa(String.fromCharCode(...hash)),
  ].join('$');
  expect(await hasher.check('2580', cheap)).toBe(true);
});
