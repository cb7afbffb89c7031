/*
 * Keeps what sign-in has to remember across restarts, each piece as text under its own key in the
 * secure store. Readers turn a missing or unrecognised entry into undefined, an empty list or
 * `none`, and most writers delete the entry when there is nothing to keep. The lock alone also
 * uses page storage, as a second place for when the secure store cannot be written or still holds
 * an outdated session. An in-memory flag ties the two together: it is set when a session could not
 * be replaced and cleared once one is written or deleted.
 */
import { type PageStorage, pageStorageProvider, secureStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { SecureStore } from '#platform/secure-store.ts';
import type { DeviceUser } from './device-user.ts';
import { readDeviceUser, writeDeviceUser } from './device-user-json.ts';
import type { LocalWipeReason } from './local-wipe.ts';
import { type AuthSession, type SignOutReason, signOutReasons } from './session.ts';
import type { DeletionWish } from './session-end.ts';
import { readSession, writeSession } from './session-json.ts';

/**
 * Renaming a key makes entries already on devices unfindable. `locked` is used in both the secure
 * store and page storage.
 */
const keys = {
  session: 'tvx.auth.session.v1',
  deviceUsers: 'tvx.auth.device_users.v1',
  locked: 'tvx.auth.locked',
  openTime: 'tvx.auth.open_time.v1',
  wipe: 'tvx.auth.wipe_pending.v1',
  signedOut: 'tvx.auth.signed_out.v1',
  deletion: 'tvx.auth.deletion_asked.v1',
} as const;

/**
 * The type checks that these entries are valid, not that the list is complete: a reason missing
 * here could be written by `writeWipe` but would read back as undefined.
 */
const wipeReasons: readonly LocalWipeReason[] = ['device_revoked', 'other_shop', 'deleted_shop'];

/** For how long the app stays open by itself, from the last touch on. */
export interface OpenTime {
  /**
   * Neither time may be 0, since `readOpenTime` takes a zero for a missing value.
   */
  readonly since: number;
  readonly until: number;
}

/** What signing in keeps in the device's secure store. */
export const sessionStoresProvider = service('sessionStores', (ref) =>
  sessionStores(ref.read(secureStoreProvider), ref.read(pageStorageProvider)),
);

function sessionStores(store: SecureStore, page: PageStorage) {
  /** Whether a reload would find the session of somebody who is no longer there. */
  let isOutdated = false;

  return {
    /** Deletes a stored session that is damaged. */
    async readSession(): Promise<AuthSession | undefined> {
      const stored = await store.read(keys.session);
      if (stored === undefined) return undefined;
      // Covers both broken JSON and a missing required field. The read stays outside, so a failing
      // store rejects and does not cost the member their session.
      try {
        return readSession(JSON.parse(stored), 'access_expires_at');
      } catch {
        await store.delete(keys.session);
        return undefined;
      }
    },
    async writeSession(session: AuthSession): Promise<void> {
      await store.write(keys.session, JSON.stringify(writeSession(session)));
      // Reached only after the write succeeded. If it fails, the flag keeps its value and an
      // outdated session stays locked.
      isOutdated = false;
    },
    async clearSession(): Promise<void> {
      await store.delete(keys.session);
      isOutdated = false;
    },
    /** The disk is full, so the stored session could not be replaced: the next start asks who is there. */
    lockOutdatedSession(): void {
      isOutdated = true;
      page.setItem(keys.locked, '1');
    },

    async readDeviceUsers(): Promise<readonly DeviceUser[]> {
      // One unreadable entry empties the whole list, but unlike a damaged session the stored text
      // is left in place.
      try {
        const stored = JSON.parse((await store.read(keys.deviceUsers)) ?? '[]');
        return Array.isArray(stored) ? stored.map(readDeviceUser) : [];
      } catch {
        return [];
      }
    },
    writeDeviceUsers: (users: readonly DeviceUser[]) =>
      store.write(keys.deviceUsers, JSON.stringify(users.map(writeDeviceUser))),

    // Either mark is enough to lock, and the one in page storage spares the read of the secure
    // store.
    isLocked: async () => page.getItem(keys.locked) === '1' || (await store.read(keys.locked)) === '1',
    async setLocked(locked: boolean): Promise<void> {
      // While the stored session is outdated, the page mark survives even `setLocked(false)`, so
      // `isLocked` stays true. To unlock for good, write or clear the session first, then call
      // this.
      if (!isOutdated) page.removeItem(keys.locked);
      if (!locked) return store.delete(keys.locked);
      // On a full disk, a reload must not open the app.
      await store.write(keys.locked, '1').catch(() => page.setItem(keys.locked, '1'));
    },

    async readOpenTime(): Promise<OpenTime | undefined> {
      // `1000 5000` gives both times. A missing entry becomes `['']`, thus since 0 and until
      // undefined, and text that is no number becomes NaN; all of these are falsy and give
      // undefined.
      const [since, until] = ((await store.read(keys.openTime)) ?? '').split(' ').map(Number);
      return since && until ? { since, until } : undefined;
    },
    writeOpenTime: (time: OpenTime | undefined) =>
      time ? store.write(keys.openTime, `${time.since} ${time.until}`) : store.delete(keys.openTime),

    async readWipe(): Promise<LocalWipeReason | undefined> {
      const stored = await store.read(keys.wipe);
      return wipeReasons.find((reason) => reason === stored);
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
      // The scope comes first: `shop u7` gives scope `shop` and user `u7`. The id must not contain
      // a space, as only the part up to it would be read.
      const [scope, userId] = (await store.read(keys.deletion))?.split(' ') ?? [];
      return userId && (scope === 'account' || scope === 'shop') ? { userId, scope } : undefined;
    },
    writeDeletionWish: (wish: DeletionWish | undefined) =>
      wish ? store.write(keys.deletion, `${wish.scope} ${wish.userId}`) : store.delete(keys.deletion),
  };
}
