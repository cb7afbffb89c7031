import { ApiError } from '#core/api/api-error.ts';
import { textOf } from '#core/data/json-values.ts';
import { oneByOne } from '#core/data/one-by-one.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { localDataOwner, ShopSwitchBlocked } from '#core/sync/local-shop-data.ts';
import { makeLocalDataOf } from '#core/sync/own-local-data.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { type DeviceUser, signedIn } from './device-user.ts';
import { deviceUserListProvider, withoutOfflineSignIn } from './device-users.ts';
import { concernsOtherShop, localWipeProvider, requestWipe } from './local-wipe.ts';
import {
  type AuthSession,
  isOffline,
  type SessionState,
  type SessionTenant,
  type SessionUser,
  type SignOutReason,
  sessionControllerProvider,
} from './session.ts';
import { sessionStoresProvider } from './session-stores.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** What a member signed in with. The device remembers it for offline sign-ins. */
interface Secrets {
  readonly password?: string | undefined;
  readonly pin?: string | undefined;
}

export interface SessionActions {
  /** Settles once the session of the last run has been read. */
  readonly restored: Promise<void>;
  /**
   * Opens the shop for a member. Throws `ShopSwitchBlocked` while this device holds unsent work of another shop. With
   * `following`, it throws if that session has ended meanwhile.
   *
   *     await actions.signIn(session, { password });
   */
  signIn(session: AuthSession, secrets?: Secrets, following?: AuthSession): Promise<void>;
  /** `wipe` also has this device's data erased. */
  signOut(reason: SignOutReason, options?: { wipe?: boolean }): Promise<void>;
  /** Stores new tokens, unless somebody else has signed in meanwhile. */
  replaceTokens(
    of: AuthSession,
    tokens: Partial<AuthSession> & Pick<AuthSession, 'accessToken'>,
  ): Promise<void>;
  /** Stores what renews the device's last session at the server, after it was used. */
  replaceOpener(of: AuthSession, opener: string | undefined): Promise<void>;
  /**
   * Changes the member's data in the open session and in this device's list. Screens show the change even if it cannot be
   * stored.
   *
   *     await actions.updateUser(session, { name });
   */
  updateUser(of: AuthSession, changes: Partial<SessionUser>): Promise<void>;
  /** The same for the shop's data, such as its name. */
  updateShop(of: AuthSession, changes: Partial<SessionTenant>): Promise<void>;
  /**
   * Called when the server refuses a session for good, or has revoked this device. That can concern a member who has signed
   * out since.
   */
  refused(session: AuthSession | undefined, error: ApiError): Promise<void>;
}

/** Signs members in and out. Reading the provider starts to load the stored session. */
export const sessionActionsProvider = service('sessionActions', (ref): SessionActions => {
  const stores = ref.read(sessionStoresProvider);
  const current = () => {
    const state = ref.read(sessionControllerProvider);
    return state.status === 'signedIn' ? state.session : undefined;
  };
  const setState = (state: SessionState) => ref.set(sessionControllerProvider, state);
  // One after another: an update that arrives while a session ends must not bring it back.
  const inTurn = oneByOne();

  async function restore(): Promise<void> {
    const wipe = await stores.readWipe().catch(() => undefined);
    ref.set(localWipeProvider, wipe ? { reason: wipe } : {});
    const revoked = wipe === 'device_revoked';
    if (revoked) await stores.clearSession().catch(() => {});
    const session = revoked ? undefined : await stores.readSession().catch(() => undefined);
    const left = await stores.readSignOutReason().catch(() => 'none' as const);
    // Somebody has signed in faster than the stored session was read.
    if (ref.read(sessionControllerProvider).status !== 'loading') return;
    if (!session) {
      const reason = revoked && left === 'none' ? 'deviceRevoked' : left;
      return setState({ status: 'signedOut', reason });
    }
    setState({ status: 'signedIn', session });
    void inTurn(async () => current() === session && remember(ref, session));
  }

  async function end(
    reason: SignOutReason,
    { wipe = false, shop = current()?.tenant.id } = {},
  ): Promise<void> {
    const users = ref.read(deviceUserListProvider);
    if (wipe) {
      await requestWipe(ref, 'device_revoked').catch(() => {});
      await users.replaceAll(() => []).catch(() => {});
      await stores.writeDeletionWish(undefined).catch(() => {});
    } else {
      // A member who asked to be deleted can only sign in through the server, which knows whether it happened.
      const wish = await stores.readDeletionWish().catch(() => undefined);
      const isShutOut = ({ tenantId, user }: DeviceUser) =>
        user.id === wish?.userId || (reason === 'deviceRevoked' && tenantId === shop);
      await users.replaceAll((all) => withoutOfflineSignIn(all, isShutOut)).catch(() => {});
    }
    await stores.writeSignOutReason(reason).catch(() => {});
    try {
      await stores.clearSession();
    } catch (error) {
      stores.lockOutdatedSession();
      throw error;
    } finally {
      setState({ status: 'signedOut', reason });
    }
  }

  /**
   * Whether the local data are this shop's from now on. The work of a deleted shop can't be sent any more: a page then shows the
   * member what would be lost, and asks.
   */
  async function claimData(shop: string): Promise<boolean> {
    try {
      await makeLocalDataOf(ref, shop);
      return true;
    } catch (error) {
      const isGone = (await stores.readSignOutReason().catch(() => 'none')) === 'shopDeleted';
      const reason = isGone ? 'deleted_shop' : ref.read(localWipeProvider).reason;
      if (!(error instanceof ShopSwitchBlocked) || !concernsOtherShop(reason)) throw error;
      await requestWipe(ref, reason).catch(() => {});
      return false;
    }
  }

  /** A shop has revoked this device. That changes nothing here if the device holds another shop's data. */
  async function obey({ body }: ApiError, asked: AuthSession | undefined): Promise<void> {
    const here =
      current()?.tenant.id ?? (await localDataOwner(ref.read(appDatabaseProvider)).catch(() => undefined));
    const shop = textOf(body?.meta.tenant_id) ?? asked?.tenant.id ?? here;
    if (here === undefined || here === shop)
      await end('deviceRevoked', { wipe: here !== undefined && body?.meta.wipe === true, shop });
  }

  async function keep(session: AuthSession): Promise<void> {
    setState({ status: 'signedIn', session });
    await stores.writeSession(session);
  }

  function change(
    of: AuthSession,
    changes: (known: Pick<DeviceUser, 'user' | 'tenant'>) => Partial<Pick<AuthSession, 'user' | 'tenant'>>,
  ): Promise<void> {
    return inTurn(async () => {
      const session = current();
      if (session && isSameSession(session, of)) {
        await keep({ ...session, ...changes(session) });
      }
      // The lock screen and offline sign-ins use this device's own list.
      await ref
        .read(deviceUserListProvider)
        .update(of.user.id, (record) => record && { ...record, ...changes(record) });
    });
  }

  const restored = restore();
  ref.onDispose(async () => {
    await restored;
    // What is still being done for a session, such as remembering its member.
    await inTurn(async () => {});
  });

  return {
    restored,

    signIn: (newSession, secrets, following) =>
      inTurn(async () => {
        const former = current();
        const session = { ...newSession, opener: openerFor(newSession, former) };
        if (following && !(former && isSameSession(former, following)))
          throw new ApiError('cancelled', 'request_cancelled');
        const isClaimed = await claimData(session.tenant.id);
        if (isClaimed && concernsOtherShop(ref.read(localWipeProvider).reason)) {
          await stores.writeWipe(undefined).catch(() => {});
          ref.set(localWipeProvider, {});
        }
        await stores.writeSession(session).catch(() => {
          if (former?.user.id !== session.user.id) stores.lockOutdatedSession();
        });
        await stores.writeSignOutReason('none').catch(() => {});
        // The server has let a member in, so the shop goes on here.
        if (!isOffline(session)) await stores.writeDeletionWish(undefined).catch(() => {});
        await remember(ref, session, { ...secrets, byServer: !isOffline(session) });
        setState({ status: 'signedIn', session });
      }),

    signOut: (reason, options) => inTurn(() => end(reason, options)),

    replaceTokens: (of, tokens) =>
      inTurn(async () => {
        const former = current();
        if (!former || !isSameSession(former, of)) return;
        const { accessToken, accessExpiresAt, refreshToken = former.refreshToken } = tokens;
        const refreshExpiresAt = tokens.refreshExpiresAt ?? former.refreshExpiresAt;
        const session = { ...former, accessToken, accessExpiresAt, refreshToken, refreshExpiresAt };
        await stores.writeSession(session);
        setState({ status: 'signedIn', session });
      }),

    replaceOpener: (of, opener) =>
      inTurn(async () => {
        const session = current();
        if (!session || !isOffline(session) || session.opener !== of.opener) return;
        await keep({ ...session, opener }).catch(() => {});
      }),

    updateUser: (of, changes) => change(of, ({ user }) => ({ user: { ...user, ...changes } })),
    updateShop: (of, changes) =>
      change(of, ({ tenant }) => ({ tenant: { ...(tenant ?? of.tenant), ...changes } })),

    refused: (asked, error) =>
      inTurn(async () => {
        const session = current();
        // The refusal concerns an older token, which has been replaced since.
        if (session && !isOffline(session) && session.accessToken !== asked?.accessToken) return;
        if (error.code === 'device_revoked') return obey(error, asked);
        if (!session) return;
        // Seldom needed, so not part of the start.
        const [{ sessionEnd }, { withStandings }, { branchesHere, changedRights, withRights }] =
          await Promise.all([
            import('./session-end.ts'),
            import('./member-standing.ts'),
            import('./member-rights.ts'),
          ]);
        const wish = await stores.readDeletionWish().catch(() => undefined);
        const { reason, wipe, standings, rights } = sessionEnd(session, error, wish);
        const users = ref.read(deviceUserListProvider);
        const open = await branchesHere(ref.read(appDatabaseProvider)).catch(() => []);
        await users
          .replaceAll((members) => withRights(withStandings(members, standings), rights, open))
          .catch(() => {});
        // A member who was let in without the server stays, unless the server says that they should not be in.
        if (isOffline(session) && reason === 'sessionExpired') {
          const changes = changedRights(session.user, rights.get(session.user.id), open);
          if (changes) await keep({ ...session, user: { ...session.user, ...changes } });
          return;
        }
        await end(reason, { wipe });
      }),
  };
});

/** Whether two sessions belong to the same member, shop and device, whatever their tokens. */
export function isSameSession(a: AuthSession, b: AuthSession): boolean {
  return a.user.id === b.user.id && a.tenant.id === b.tenant.id && a.device.id === b.device.id;
}

function openerFor(session: AuthSession, former: AuthSession | undefined): string | undefined {
  if (!isOffline(session) || former?.tenant.id !== session.tenant.id) return undefined;
  return isOffline(former) ? former.opener : former.refreshToken;
}

/** Remembers the member for offline sign-ins. If that fails, they are signed in all the same. */
async function remember(
  ref: Pick<Ref, 'read'>,
  session: AuthSession,
  { password, pin, byServer = false }: Secrets & { byServer?: boolean } = {},
): Promise<void> {
  try {
    const hasher = ref.read(credentialHasherProvider);
    const proof = {
      passwordVerifier: password ? await hasher.makeVerifier(password) : undefined,
      pinVerifier: pin ? await hasher.makeVerifier(pin) : undefined,
      byServer,
    };
    const change = signedIn(session, ref.read(deviceClockProvider)(), proof);
    await ref.read(deviceUserListProvider).noteProof(session.user.id, change);
  } catch {
    // The next sign-in tries again.
  }
}
