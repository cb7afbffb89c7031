/*
 * Checks what withStandings does to this device's members: when a stored PIN verifier survives,
 * and who drops off the list.
 */
import { expect, it } from 'vitest';
import type { DeviceUser } from './device-user.ts';
import { withStandings } from './member-standing.ts';

// Each row gives the version known here, the one pulled, the status and the verifier expected. For
// an active member, 3 against 4 drops the PIN, while 4 against 3 keeps it.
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

it('forgets the name of somebody who deleted their account, and keeps that of a colleague who was let go', () => {
  const members = ['amel', 'karim', 'nadia'].map((id) => ({ user: { id } }) as DeviceUser);
  const gone = { credentialsVersion: 1, status: 'deactivated' } as const;
  const standings = new Map([
    ['amel', { ...gone, phone: '' }],
    ['karim', { ...gone, phone: '+213550000102' }],
  ]);
  // No standing came for nadia, so she stays as she was; karim still has a phone, so he stays
  // listed although deactivated.
  expect(withStandings(members, standings).map(({ user }) => user.id)).toEqual(['karim', 'nadia']);
});
