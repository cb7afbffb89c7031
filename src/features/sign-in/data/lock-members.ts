/*
 * Lists the members for the lock from the users stored on this device, and guarantees that the
 * user of the session is among them.
 */
import type { DeviceUser } from '#core/auth/device-user.ts';
import { deviceUsersOf } from '#core/auth/device-users.ts';
import type { AuthSession } from '#core/auth/session.ts';

/** The members who can unlock this device, the most recent one first. */
export function lockMembers(
  users: readonly DeviceUser[],
  { user, tenant, device }: AuthSession,
): DeviceUser[] {
  const members = deviceUsersOf(users, tenant.id);
  if (members.some((member) => member.user.id === user.id)) return members;
  // Starting values for a user who is not stored yet. They are put first although lastUsedAt is 0,
  // so sorting the result by that value would misplace them.
  const unremembered = { pinFailures: 0, pinDisabled: false, biometricEnabled: false, lastUsedAt: 0 };
  return [{ user, tenant, device, tenantId: tenant.id, ...unremembered }, ...members];
}
