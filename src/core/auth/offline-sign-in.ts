import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import type { Ref } from '#core/providers/index.ts';
import { localDataOwner } from '#core/sync/local-shop-data.ts';
import { type DeviceUser, offlinePasswordAccepted } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import type { AuthSession, SessionUser } from './session.ts';
import { sessionActionsProvider } from './session-controller.ts';
import { SignInError } from './sign-in-error.ts';
import { noteTyped } from './typed-here.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Signs in a member who has proved to this device who they are. */
export async function signInOffline(
  ref: Pick<Ref, 'read'>,
  member: DeviceUser,
  former?: AuthSession,
): Promise<void> {
  const { user, tenant, device } = member;
  if (!tenant || !device) throw new SignInError('neverSignedInHere');
  if (await hasOtherRightsNow(ref, user)) throw new SignInError('switchNeedsServer');
  const session: AuthSession = { accessToken: '', user, tenant, device };
  await ref.read(sessionActionsProvider).signIn(session, undefined, former);
}

/** Whether the shop has changed the member's role or branches since, and this device has not heard what they may do now. */
async function hasOtherRightsNow(
  ref: Pick<Ref, 'read'>,
  { id, permissionsVersion }: SessionUser,
): Promise<boolean> {
  const now = await ref
    .read(appDatabaseProvider)
    .first(sql`SELECT permissions_version FROM ${users} WHERE id = ${id}`, pick(users, 'permissionsVersion'));
  return permissionsVersion !== undefined && (now?.permissionsVersion ?? 0) > permissionsVersion;
}

/** Signs in without the server, by the phone number in international form and the last password that the server accepted. */
export async function signInOfflineByPassword(
  ref: Pick<Ref, 'read' | 'set'>,
  phone: string,
  password: string,
): Promise<void> {
  const members = await membersAt(ref, phone);
  if (members.length === 0) throw new SignInError('neverSignedInHere');
  const [member] = await knowing(ref, members, password);
  if (!member) throw new SignInError('wrongCredentials');
  await signInOffline(ref, member);
  noteTyped(ref, { userId: member.user.id, password });
  await ref.read(deviceUserListProvider).noteProof(member.user.id, offlinePasswordAccepted);
}

/** The members whom this device would sign in offline with this number and password. */
export async function membersWith(
  ref: Pick<Ref, 'read'>,
  phone: string,
  password: string,
): Promise<readonly DeviceUser[]> {
  return knowing(ref, await membersAt(ref, phone), password);
}

async function membersAt(ref: Pick<Ref, 'read'>, phone: string): Promise<DeviceUser[]> {
  const members = await ref.read(deviceUserListProvider).load();
  // Of another shop, this device would have nothing to show, and would have to erase this one's data.
  const shop = await localDataOwner(ref.read(appDatabaseProvider));
  return members
    .filter(({ user, tenantId, passwordVerifier, tenant, device }) => {
      const isHere = shop === undefined || tenantId === shop;
      return isHere && user.phone === phone && passwordVerifier && tenant && device;
    })
    .sort((a, b) => b.lastUsedAt - a.lastUsedAt);
}

async function knowing(
  ref: Pick<Ref, 'read'>,
  members: readonly DeviceUser[],
  password: string,
): Promise<DeviceUser[]> {
  const hasher = ref.read(credentialHasherProvider);
  const found: DeviceUser[] = [];
  for (const member of members)
    if (await hasher.check(password, member.passwordVerifier!)) found.push(member);
  return found;
}
