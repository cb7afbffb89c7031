import { expect, it } from 'vitest';
import type { DeviceUser } from './device-user.ts';
import { withStandings } from './member-standing.ts';

it.each([
  ['was changed elsewhere', 3, 4, 'active', undefined],
  ['was changed here, which the server has still to tell', 4, 3, 'active', 'made'],
  ['is unchanged', 3, 3, 'active', 'made'],
  ['was never counted', undefined, 4, 'active', 'made'],
  ['belongs to somebody who has left', 3, 3, 'deactivated', undefined],
] as const)('a PIN that %s', (_name, credentialsVersion, pulled, status, pinVerifier) => {
  const member = { user: { id: 'amel' }, pinVerifier: 'made', credentialsVersion } as DeviceUser;
  const [current] = withStandings([member], new Map([['amel', { credentialsVersion: pulled, status }]]));
  expect(current?.pinVerifier).toBe(pinVerifier);
});
