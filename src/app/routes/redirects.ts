import { appLockProvider } from '#core/auth/app-lock.ts';
import { concernsOtherShop, type LocalWipeReason, localWipeProvider } from '#core/auth/local-wipe.ts';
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

/** Everything that decides which pages the user may open. */
export interface Signals {
  readonly updateRequired: boolean;
  readonly session: SessionState;
  /** Undefined until it has been read. The same applies to `firstSync`. */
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

/** A location without its query. */
export function pathOf(url: string): string {
  const [path = ''] = url.split(/[?#]/);
  return path.length > 1 ? path.replace(/\/+$/, '') : path;
}

/** Shown until the session has been read. After that, the requested page is opened. */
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

/** Pages that show nothing of the shop. When one of them opens, all others close. */
export function isOutsideShop(path: string): boolean {
  return publicPaths.has(path) || path === startingPath || path === '/lock' || path === '/change-password';
}

/** The location to show instead of a path. Undefined if the path can be shown. The first rule with an answer counts. */
export function redirect(path: string, now: Signals): string | undefined {
  const target =
    (now.updateRequired ? '/blocked' : undefined) ??
    bySession(path, now) ??
    byFirstSync(path, now) ??
    byPermission(path, now);
  return target === path ? undefined : target;
}

/** Whether a location shows its own page to this member. */
export const mayOpenPageProvider = service('mayOpenPage', (ref) => {
  const now = ref.watch(redirectSignalsProvider);
  return (url: string) => redirect(pathOf(url), now) === undefined;
});

const MAX_REDIRECTS = 5;

/** Follows the redirects of a location to the end. If they form a circle, the result is a location without a page. */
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
    // The device must still be erased, so its user cannot sign in again first.
    if (session.reason === 'deviceRevoked' || wipe === 'device_revoked') return '/blocked';
    return publicPaths.has(path) && path !== '/blocked' ? path : '/welcome';
  }
  if (locked === undefined) return startingPath;
  if (locked) return '/lock';
  if (concernsOtherShop(wipe)) return '/blocked';
  if (session.session.user.passwordChangeRequired) return '/change-password';
  return isOutsideShop(path) ? '/' : undefined;
}

function byFirstSync(path: string, { firstSync }: Signals): string | undefined {
  if (firstSync === 'due') return '/sync/first';
  return firstSync === 'complete' && path === '/sync/first' ? '/' : undefined;
}

function byPermission(path: string, { permissions }: Signals): string | undefined {
  if (mayAny(permissions, neededPermissions(path))) return undefined;
  if (path === '/payments' && permissions.has('cash.manage')) return '/cash-register';
  return path === '/payments' && permissions.has('expenses.manage') ? '/expenses' : '/';
}
