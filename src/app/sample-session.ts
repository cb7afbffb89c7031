/*
 * Replaces two providers: the session controller yields a signed-in owner, and the snapshot status
 * resolves to `complete` without any copying.
 */
import { permissions } from '#core/auth/permissions.ts';
import { type SessionState, sessionControllerProvider } from '#core/auth/session.ts';
import { type Override, override } from '#core/providers/index.ts';
import { snapshotStatusProvider } from '#core/sync/first-sync.ts';

/** Until staff can sign in, the app starts with somebody who may do everything, and no shop to copy. */
export const sampleSession: readonly Override[] = [
  override(sessionControllerProvider, () => owner),
  override(snapshotStatusProvider, async () => 'complete'),
];

/**
 * May stand below the list that uses it, because it is only named inside a function there. Used
 * directly in the list, it would throw while the module loads. The set holds every entry of
 * `permissions`.
 */
const owner: SessionState = {
  status: 'signedIn',
  session: {
    accessToken: '',
    device: { id: '00000000-0000-4000-8000-000000000003' },
    user: {
      id: '00000000-0000-4000-8000-000000000001',
      name: 'Amel Benali',
      permissions: new Set(permissions),
      branchIds: [],
      isOwner: true,
      roles: [],
      twoFactorEnabled: false,
      hasPassword: true,
      passwordChangeRequired: false,
    },
    tenant: { id: '00000000-0000-4000-8000-000000000002', name: 'Tolvanix' },
  },
};
