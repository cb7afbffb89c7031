/*
 * Checks how `sessionEnd` turns a refusal by the server into a sign-out reason and a decision to
 * wipe. The table varies what the refusal says and which deletion was asked for, while the session
 * stays the same.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { type DeletionWish, sessionEnd } from './session-end.ts';
import { someSession } from './some-session.ts';

const amel = someSession({ id: 'amel', credentialsVersion: 3 });
/**
 * karim stands first with version 9, so a lookup that took the first member instead of matching
 * the id would see another password even for `standing(3)`.
 */
const standing = (credentials_version: number, status = 'active') => ({
  members: [
    { id: 'karim', credentials_version: 9, status },
    { id: 'amel', credentials_version, status },
  ],
});
const wish: DeletionWish = { userId: 'amel', scope: 'account' };

// The session has version 3, so 4 means another password, yet a deactivated member gets
// `accountClosed` despite the 4. A wipe needs the member's own wish: the same `account` answer
// gives true with it and false without.
it.each<[string, object, DeletionWish | undefined, string, boolean]>([
  ['says nothing', {}, undefined, 'sessionExpired', false],
  ['says nothing, though the member had asked to be deleted', {}, wish, 'sessionExpired', false],
  ['knows the same password', standing(3), undefined, 'sessionExpired', false],
  ['knows another password', standing(4), undefined, 'passwordChanged', false],
  ['has let the member go', standing(4, 'deactivated'), wish, 'accountClosed', false],
  ['has deleted the member from here', { deleted: 'account' }, wish, 'accountDeleted', true],
  ['has deleted the member from elsewhere', { deleted: 'account' }, undefined, 'accountDeleted', false],
  [
    'has deleted the shop by its owner, not the one here',
    { deleted: 'shop' },
    { userId: 'karim', scope: 'shop' },
    'shopDeleted',
    false,
  ],
])('ends a session where the server %s', (_name, meta, asked, reason, wipe) => {
  const body = { code: 'unauthenticated', errors: {}, meta, extras: {} } as ApiError['body'];
  const error = new ApiError('unauthenticated', 'unauthenticated', { status: 401, body: body! });
  // `toMatchObject` leaves the `standings` and `rights` of the result unchecked.
  expect(sessionEnd(amel, error, asked)).toMatchObject({ reason, wipe });
});
