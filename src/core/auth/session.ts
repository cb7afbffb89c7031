import type { Permission } from '#core/auth/permissions.ts';
import { service, state } from '#core/providers/index.ts';

export interface SessionUser {
  readonly id: string;
  readonly name: string;
  readonly phone?: string | undefined;
  readonly locale?: string | undefined;
  readonly isOwner: boolean;
  readonly roles: readonly string[];
  readonly permissions: ReadonlySet<string>;
  readonly permissionsVersion?: number | undefined;
  /** The highest discount that they may give, in percent; undefined for no limit. */
  readonly highestDiscount?: number | undefined;
  /** The statuses to which they may move a repair; undefined for all. */
  readonly statusTargets?: readonly string[] | undefined;
  /** Increases with each change of the password or PIN. */
  readonly credentialsVersion?: number | undefined;
  /** The branches that they may work in, their usual one first. */
  readonly branchIds: readonly string[];
  /** The branches whose repairs they see. An empty list means all. */
  readonly branchScope?: readonly string[] | undefined;
  readonly twoFactorEnabled: boolean;
  readonly hasPassword: boolean;
  /** Undefined if the server has not told. */
  readonly hasPin?: boolean | undefined;
  readonly passwordChangeRequired: boolean;
}

export interface SessionTenant {
  readonly id: string;
  readonly name: string;
  readonly slug?: string | undefined;
  readonly currency?: string | undefined;
  readonly locale?: string | undefined;
  readonly timezone?: string | undefined;
}

/** This device as the shop's server knows it. */
export interface SessionDevice {
  readonly id: string;
  readonly deviceCode?: string | undefined;
  readonly name?: string | undefined;
}

/** Who is signed in, to which shop, with the tokens that prove it. Times are milliseconds since the epoch. */
export interface AuthSession {
  /** Empty when the member was let in without the server. */
  readonly accessToken: string;
  readonly accessExpiresAt?: number | undefined;
  readonly refreshToken?: string | undefined;
  readonly refreshExpiresAt?: number | undefined;
  /**
   * While the member was let in without the server: renews the device's last session that the server knows. With that, the
   * member's PIN opens one of their own.
   */
  readonly opener?: string | undefined;
  readonly user: SessionUser;
  readonly tenant: SessionTenant;
  readonly device: SessionDevice;
}

/** Why nobody is signed in. `none`: the member signed out, or nobody ever signed in. */
export type SignOutReason = (typeof signOutReasons)[number];

export const signOutReasons = [
  'none',
  'sessionExpired',
  'passwordChanged',
  /** The shop has closed the member's account. */
  'accountClosed',
  'accountDeleted',
  'shopDeleted',
  'deviceRevoked',
] as const;

/** Who is signed in on this device; `loading` until the stored session has been read. */
export type SessionState =
  | { readonly status: 'loading' }
  | { readonly status: 'signedOut'; readonly reason: SignOutReason }
  | { readonly status: 'signedIn'; readonly session: AuthSession };

/** Only `session-controller.ts` changes it. */
export const sessionControllerProvider = state<SessionState>('sessionController', () => ({
  status: 'loading',
}));

/** The present session; undefined while nobody is signed in. */
export const currentSessionProvider = service('currentSession', (ref) => {
  const state = ref.watch(sessionControllerProvider);
  return state.status === 'signedIn' ? state.session : undefined;
});

/** Steps of a repair that need a permission of their own, with the status to which each leads. */
const stepRights = { 'cases.cancel': 'cancelled', 'cases.reopen': 'pending' };

/**
 * What the signed-in member may do: `useWatch(currentPermissionsProvider).has('cases.create')`. Steps to a status that their
 * role excludes are left out.
 */
export const currentPermissionsProvider = service('currentPermissions', (ref) => {
  const { permissions = new Set<string>(), statusTargets } = ref.watch(currentSessionProvider)?.user ?? {};
  return withoutOthersSteps(permissions, statusTargets);
});

export function withoutOthersSteps(
  permissions: ReadonlySet<string>,
  statusTargets: readonly string[] | undefined,
): ReadonlySet<Permission> {
  const missed = Object.entries(stepRights).filter(([, to]) => statusTargets?.includes(to) === false);
  const held = [...permissions].filter((permission) => !missed.some(([right]) => right === permission));
  return (held.length < permissions.size ? new Set(held) : permissions) as ReadonlySet<Permission>;
}

/** The highest discount that the signed-in member may give, in basis points. */
export const highestDiscountProvider = service('highestDiscount', (ref) =>
  Math.round((ref.watch(currentSessionProvider)?.user.highestDiscount ?? 100) * 100),
);

/** The shop, member and branch for which rows are read and written. */
export interface SyncSession {
  readonly tenantId: string;
  readonly userId: string;
  readonly branchId: string | undefined;
}

/**
 * Set while a member works in another branch than their usual one: one that they chose, or none while all of theirs are
 * closed. It applies to that member in that shop, for as long as they may work there.
 */
export const workingBranchProvider = state<SyncSession | undefined>('workingBranch', () => undefined);

/** The shop, member and working branch of the present session; undefined while nobody is signed in. */
export const syncSessionProvider = service('syncSession', (ref): SyncSession | undefined => {
  const session = ref.watch(currentSessionProvider);
  if (!session) return undefined;
  const { user, tenant } = session;
  const usual = { tenantId: tenant.id, userId: user.id, branchId: user.branchIds[0] };
  const chosen = ref.watch(workingBranchProvider);
  if (chosen?.tenantId !== tenant.id || chosen.userId !== user.id) return usual;
  const isOpen = chosen.branchId === undefined || (openBranchIds(user)?.includes(chosen.branchId) ?? true);
  return isOpen ? chosen : usual;
});

/** The same, but undefined for a member who signed in offline: the server does not know that session. */
export const serverSessionProvider = service('serverSession', (ref) =>
  isOffline(ref.watch(currentSessionProvider)) ? undefined : ref.watch(syncSessionProvider),
);

/** Whether members with this role work in all branches, and cannot be limited to some. */
export function reachesAllBranches(role: string | undefined): boolean {
  return role === 'owner' || role === 'admin';
}

/** The branches that a member may work in; undefined for all. */
export function openBranchIds({ isOwner, roles, branchIds }: SessionUser): readonly string[] | undefined {
  return isOwner || roles.some(reachesAllBranches) || branchIds.length === 0 ? undefined : branchIds;
}

/** Whether the member signed in offline, so that the server does not know the session. */
export function isOffline(session: AuthSession | undefined): boolean {
  return session?.accessToken === '';
}
