import { service, state } from '#core/providers/index.ts';

export interface AuthSession {
  readonly user: {
    readonly id: string;
    readonly name: string;
    readonly permissions: ReadonlySet<string>;
    readonly branchIds: readonly string[];
    readonly passwordChangeRequired: boolean;
  };
  readonly tenant: { readonly id: string; readonly name: string };
}

export type SignOutReason = 'none' | 'sessionExpired' | 'deviceRevoked';

/** Who is signed in on this device; `loading` until the stored session has been read. */
export type SessionState =
  | { readonly status: 'loading' }
  | { readonly status: 'signedOut'; readonly reason: SignOutReason }
  | { readonly status: 'signedIn'; readonly session: AuthSession };

export const sessionControllerProvider = state<SessionState>('sessionController', () => ({
  status: 'signedOut',
  reason: 'none',
}));

export const currentSessionProvider = service('currentSession', (ref) => {
  const state = ref.watch(sessionControllerProvider);
  return state.status === 'signedIn' ? state.session : undefined;
});

export const currentPermissionsProvider = service(
  'currentPermissions',
  (ref): ReadonlySet<string> => ref.watch(currentSessionProvider)?.user.permissions ?? new Set(),
);

/** The shop, member and working branch that rows are read and written for. */
export interface SyncSession {
  readonly tenantId: string;
  readonly userId: string;
  readonly branchId: string | undefined;
}

/** Follows the session; the branch picker puts another working branch in, until the session changes. */
export const syncSessionProvider = state<SyncSession | undefined>('syncSession', (ref) => {
  const session = ref.watch(currentSessionProvider);
  return (
    session && { tenantId: session.tenant.id, userId: session.user.id, branchId: session.user.branchIds[0] }
  );
});
