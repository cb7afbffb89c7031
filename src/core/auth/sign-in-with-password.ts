import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { withoutSecrets } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import type { LoginResponse } from './login-response.ts';
import { membersWith, signInOfflineByPassword } from './offline-sign-in.ts';

/** After these the member is no longer let in with what they typed, not here either. */
const finalRefusals = ['invalid_credentials', 'user_inactive'];

/**
 * Signs a member in at the server. Where that cannot be reached, this device lets in whom it knows, and there is no answer to
 * go on with.
 */
export async function signInWithPassword(
  ref: Pick<Ref, 'read'>,
  phone: string,
  password: string,
): Promise<LoginResponse | undefined> {
  const known = await membersWith(ref, phone, password);
  try {
    // Nobody waits long for a server that they can do without. Whoever needs it may have a slow line.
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
