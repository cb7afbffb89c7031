import { oneByOne } from '#core/data/one-by-one.ts';
import { service, state } from '#core/providers/index.ts';
import type { DeviceUser, DeviceUserChange } from './device-user.ts';
import { sessionStoresProvider } from './session-stores.ts';

/** The members who have signed in on this device; undefined until the list has been read. */
export const deviceUsersProvider = state<readonly DeviceUser[] | undefined>('deviceUsers', () => undefined);

interface DeviceUsers {
  /** Reads the list once. */
  load(): Promise<readonly DeviceUser[]>;
  /** Changes or creates one member's record. It is stored before screens see it. */
  update(userId: string, change: DeviceUserChange): Promise<void>;
  /**
   * The same for what follows from a secret that was typed here. It counts until the app ends even if the disk is full: who is
   * right gets in, and who is wrong has tried.
   */
  noteProof(userId: string, change: DeviceUserChange): Promise<void>;
  /** The same for what the shop says of its members: who has left, or may do less, does so on a full disk, too. */
  replaceAll(change: (users: readonly DeviceUser[]) => readonly DeviceUser[]): Promise<void>;
}

/** Makes one change after another: two at once could lose a wrong PIN. */
export const deviceUserListProvider = service('deviceUserList', (ref): DeviceUsers => {
  const stores = ref.read(sessionStoresProvider);
  const inTurn = oneByOne();

  async function load(): Promise<readonly DeviceUser[]> {
    const known = ref.read(deviceUsersProvider);
    if (known) return known;
    const stored = await stores.readDeviceUsers();
    ref.set(deviceUsersProvider, (current) => current ?? stored);
    return ref.read(deviceUsersProvider) ?? stored;
  }

  function replaceAll(
    change: (users: readonly DeviceUser[]) => readonly DeviceUser[],
    write: typeof stores.writeDeviceUsers,
  ): Promise<void> {
    return inTurn(async () => {
      const users = await load();
      const next = change(users);
      if (next === users) return;
      await write(next);
      ref.set(deviceUsersProvider, next);
    });
  }

  const writeIfPossible: typeof stores.writeDeviceUsers = (users) =>
    stores.writeDeviceUsers(users).catch(() => {});

  return {
    load,
    replaceAll: (change) => replaceAll(change, writeIfPossible),
    update: (userId, change) => replaceAll(changeOf(userId, change), stores.writeDeviceUsers),
    noteProof: (userId, change) => replaceAll(changeOf(userId, change), writeIfPossible),
  };
});

function changeOf(userId: string, change: DeviceUserChange) {
  return (users: readonly DeviceUser[]): readonly DeviceUser[] => {
    const record = findDeviceUser(users, userId);
    const changed = change(record);
    if (!changed) return users;
    return record ? users.map((user) => (user === record ? changed : user)) : [...users, changed];
  };
}

export function findDeviceUser(
  users: readonly DeviceUser[] | undefined,
  userId: string,
): DeviceUser | undefined {
  return users?.find(({ user }) => user.id === userId);
}

/** These members can only sign in through the server from now on. */
export function withoutOfflineSignIn(
  users: readonly DeviceUser[],
  isConcerned: (user: DeviceUser) => boolean,
): readonly DeviceUser[] {
  if (!users.some(isConcerned)) return users;
  return users.map((user) => (isConcerned(user) ? { ...user, device: undefined } : user));
}

/** The members of a shop, the most recent first. */
export function deviceUsersOf(users: readonly DeviceUser[], tenantId: string): DeviceUser[] {
  return users.filter((user) => user.tenantId === tenantId).sort((a, b) => b.lastUsedAt - a.lastUsedAt);
}
