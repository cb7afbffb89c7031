/*
 * Expects a pulled credentials version to drop a PIN verifier only if it is higher than the one
 * already known: known 3 and pulled 4 lose it, while known 4 and pulled 3 keep it.
 */
import { expect, it } from 'vitest';
import { withPulledVersions } from './credentials-watch.ts';
import type { DeviceUser } from './device-user.ts';

it.each([
  ['changed elsewhere', 3, 4, undefined],
  ['changed here, which the server has still to tell', 4, 3, 'made'],
  ['unchanged', 3, 3, 'made'],
  ['never counted', undefined, 4, 'made'],
])('a PIN that was %s', (_name, credentialsVersion, pulled, pinVerifier) => {
  const member = { user: { id: 'amel' }, pinVerifier: 'made', credentialsVersion } as DeviceUser;
  const [current] = withPulledVersions([member], new Map([['amel', pulled]]));
  expect(current?.pinVerifier).toBe(pinVerifier);
});
