import { permissions } from '#core/auth/permissions.ts';
import type { SessionState } from '#core/auth/session.ts';

/** Somebody who may do everything, so that the app can be used until staff can sign in. */
export const sampleSession: SessionState = {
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
