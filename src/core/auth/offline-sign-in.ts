import type { Ref } from '#core/providers/index.ts';
import { type DeviceUser, offlinePasswordAccepted } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import type { AuthSession } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { SignInError } from './sign-in-error.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Opens the shop for a member who has proved to this device who they are. */
export async function signInOffline(
  ref: Pick<Ref, 'read'>,
  member: DeviceUser,
  former?: AuthSession,
): Promise<void> {
  const { user, tenant, device } = member;
  if (!tenant || !device) throw new SignInError('neverSignedInHere');
  const session: AuthSession = { accessToken: '', user, tenant, device };
  await ref.read(sessionActionsProvider).signIn(session, undefined, former);
}

/** With the phone number in international form and the password of the last sign-in that the server answered. */
export async function signInOfflineByPassword(
  ref: Pick<Ref, 'read'>,
  phone: string,
  password: string,
): Promise<void> {
  const users = ref.read(deviceUserListProvider);
  const hasher = ref.read(credentialHasherProvider);
  const members = (await users.load())
    .filter(({ user, passwordVerifier, tenant, device }) => {
      return user.phone === phone && passwordVerifier && tenant && device;
    })
    .sort((a, b) => b.lastUsedAt - a.lastUsedAt);
  if (members.length === 0) throw new SignInError('neverSignedInHere');
  for (const member of members) {
    if (!(await hasher.check(password, member.passwordVerifier!))) continue;
    await signInOffline(ref, member);
    return users.update(member.user.id, offlinePasswordAccepted);
  }
  throw new SignInError('wrongPassword');
}
