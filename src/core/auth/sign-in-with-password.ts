import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { withoutSecrets } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import type { LoginResponse } from './login-response.ts';
import { membersWith, signInOfflineByPassword } from './offline-sign-in.ts';

/** After these refusals, offline sign-ins with the same password end as well. */
const finalRefusals = ['invalid_credentials', 'user_inactive'];

/**
 * Signs a member in at the server. If it cannot be reached, this device signs in the members it knows, and the result is
 * undefined.
 */
export async function signInWithPassword(
  ref: Pick<Ref, 'read' | 'set'>,
  phone: string,
  password: string,
): Promise<LoginResponse | undefined> {
  const known = await membersWith(ref, phone, password);
  try {
    // The wait is short if this device could let the member in by itself. Otherwise even a slow line gets its time.
    return await ref
      .read(authApiProvider)
      .loginWithPassword(phone, password, { isNeeded: known.length === 0 });
  } catch (error) {
    if (isOutOfReach(error)) {
      await signInOfflineByPassword(ref, phone, password);
      return undefined;
    }
    if (error instanceof ApiError && finalRefusals.includes(error.code)) {
      const users = ref.read(deviceUserListProvider);
      for (const { user } of known) await users.update(user.id, (member) => member && withoutSecrets(member));
    }
    throw error;
  }
}
