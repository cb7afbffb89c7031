import { secureStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { SecureStore } from '#platform/secure-store.ts';
import type { DeviceUser } from './device-user.ts';
import { readDeviceUser, writeDeviceUser } from './device-user-json.ts';
import type { LocalWipeReason } from './local-wipe.ts';
import { type AuthSession, type SignOutReason, signOutReasons } from './session.ts';
import type { DeletionWish } from './session-end.ts';
import { readSession, writeSession } from './session-json.ts';

const keys = {
  session: 'tvx.auth.session.v1',
  deviceUsers: 'tvx.auth.device_users.v1',
  locked: 'tvx.auth.locked',
  wipe: 'tvx.auth.wipe_pending.v1',
  signedOut: 'tvx.auth.signed_out.v1',
  deletion: 'tvx.auth.deletion_asked.v1',
} as const;

/** What signing in keeps in the device's secure store. */
export const sessionStoresProvider = service('sessionStores', (ref) =>
  sessionStores(ref.read(secureStoreProvider)),
);

function sessionStores(store: SecureStore) {
  return {
    /** Deletes a stored session that is damaged. */
    async readSession(): Promise<AuthSession | undefined> {
      const stored = await store.read(keys.session);
      if (stored === undefined) return undefined;
      try {
        return readSession(JSON.parse(stored), 'access_expires_at');
      } catch {
        await store.delete(keys.session);
        return undefined;
      }
    },
    writeSession: (session: AuthSession) => store.write(keys.session, JSON.stringify(writeSession(session))),
    clearSession: () => store.delete(keys.session),

    async readDeviceUsers(): Promise<readonly DeviceUser[]> {
      try {
        const stored = JSON.parse((await store.read(keys.deviceUsers)) ?? '[]');
        return Array.isArray(stored) ? stored.map(readDeviceUser) : [];
      } catch {
        return [];
      }
    },
    writeDeviceUsers: (users: readonly DeviceUser[]) =>
      store.write(keys.deviceUsers, JSON.stringify(users.map(writeDeviceUser))),

    isLocked: async () => (await store.read(keys.locked)) === '1',
    setLocked: (locked: boolean) => (locked ? store.write(keys.locked, '1') : store.delete(keys.locked)),

    async readWipe(): Promise<LocalWipeReason | undefined> {
      const stored = await store.read(keys.wipe);
      return stored === 'device_revoked' || stored === 'other_shop' ? stored : undefined;
    },
    writeWipe: (reason: LocalWipeReason | undefined) =>
      reason ? store.write(keys.wipe, reason) : store.delete(keys.wipe),

    async readSignOutReason(): Promise<SignOutReason> {
      const stored = await store.read(keys.signedOut);
      return signOutReasons.find((reason) => reason === stored) ?? 'none';
    },
    writeSignOutReason: (reason: SignOutReason) =>
      reason === 'none' ? store.delete(keys.signedOut) : store.write(keys.signedOut, reason),

    async readDeletionWish(): Promise<DeletionWish | undefined> {
      const [scope, userId] = (await store.read(keys.deletion))?.split(' ') ?? [];
      return userId && (scope === 'account' || scope === 'shop') ? { userId, scope } : undefined;
    },
    writeDeletionWish: (wish: DeletionWish | undefined) =>
      wish ? store.write(keys.deletion, `${wish.scope} ${wish.userId}`) : store.delete(keys.deletion),
  };
}
