import { appLockProvider } from '#core/auth/app-lock.ts';
import { type LocalWipeReason, localWipeProvider } from '#core/auth/local-wipe.ts';
import { mayAny, type Permission } from '#core/auth/permissions.ts';
import {
  currentPermissionsProvider,
  type SessionState,
  sessionControllerProvider,
  syncSessionProvider,
} from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { firstSyncBackgroundedProvider, snapshotStatusProvider } from '#core/sync/first-sync.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { neededPermissions } from './permission-rules.ts';

/** What decides where the user may be. */
export interface Signals {
  readonly updateRequired: boolean;
  readonly session: SessionState;
  /** Nothing until it has been read, as with the first sync. */
  readonly locked: boolean | undefined;
  readonly wipe: LocalWipeReason | undefined;
  readonly firstSync: 'due' | 'inBackground' | 'complete' | undefined;
  readonly permissions: ReadonlySet<Permission>;
}

export const redirectSignalsProvider = service('redirectSignals', (ref): Signals => {
  const snapshot = ref.watch(snapshotStatusProvider);
  const isKnown = 'data' in snapshot && ref.watch(syncSessionProvider) !== undefined;
  const unfinished = ref.watch(firstSyncBackgroundedProvider) ? 'inBackground' : 'due';
  return {
    updateRequired: ref.watch(appUpdateProvider).kind === 'required',
    session: ref.watch(sessionControllerProvider),
    locked: ref.watch(appLockProvider),
    wipe: ref.watch(localWipeProvider).reason,
    firstSync: isKnown ? (snapshot.data === 'complete' ? 'complete' : unfinished) : undefined,
    permissions: ref.watch(currentPermissionsProvider),
  };
});

/** A location without its query, as the routes and the redirects know it. */
export function pathOf(url: string): string {
  const [path = ''] = url.split(/[?#]/);
  return path.length > 1 ? path.replace(/\/+$/, '') : path;
}

/** Where the user waits until it is known who is signed in. What they asked for shows afterwards. */
export const startingPath = '/starting';

const publicPaths = new Set([
  '/welcome',
  '/signup/phone',
  '/signup/otp',
  '/signup/account',
  '/login',
  '/login/shop',
  '/forgot-password',
  '/blocked',
]);

/** Pages that show nothing of the shop. Where one stands, no other page may remain. */
export function isOutsideShop(path: string): boolean {
  return publicPaths.has(path) || path === startingPath || path === '/lock' || path === '/change-password';
}

/**
 * The location that must show in place of a path, or nothing when it may show itself. The first rule that names a
 * location decides, be it the path itself.
 */
export function redirect(path: string, now: Signals): string | undefined {
  const target =
    (now.updateRequired ? '/blocked' : undefined) ??
    bySession(path, now) ??
    byFirstSync(path, now) ??
    byPermission(path, now);
  return target === path ? undefined : target;
}

const MAX_REDIRECTS = 5;

/** Where redirects lead from a location in the end. Should they run in a circle, that is a location without a page. */
export function settle(url: string, redirectOf: (path: string) => string | undefined): string {
  const seen = [pathOf(url)];
  for (let at = url; ; ) {
    const target = redirectOf(pathOf(at));
    if (target === undefined) return at;
    if (seen.includes(target) || seen.length > MAX_REDIRECTS) return '/not-found';
    seen.push(target);
    at = target;
  }
}

function bySession(path: string, { session, locked, wipe }: Signals): string | undefined {
  if (session.status === 'loading') return startingPath;
  if (session.status === 'signedOut') {
    // Whoever signed out for it to be erased must not find a way around that.
    if (session.reason === 'deviceRevoked' || wipe === 'device_revoked') return '/blocked';
    return publicPaths.has(path) && path !== '/blocked' ? path : '/welcome';
  }
  if (locked === undefined) return startingPath;
  if (locked) return '/lock';
  if (wipe === 'other_shop') return '/blocked';
  if (session.session.user.passwordChangeRequired) return '/change-password';
  return isOutsideShop(path) ? '/' : undefined;
}

function byFirstSync(path: string, { firstSync }: Signals): string | undefined {
  if (firstSync === 'due') return '/sync/first';
  return firstSync === 'complete' && path === '/sync/first' ? '/' : undefined;
}

function byPermission(path: string, { permissions }: Signals): string | undefined {
  return mayAny(permissions, neededPermissions(path)) ? undefined : '/';
}
