import type { AuthSession, SessionUser } from './session.ts';

/** A session for tests, with these facts about the member: `someSession({ id: 'amel', roles: ['technician'] })`. */
export function someSession(facts: Partial<SessionUser> = {}): AuthSession {
  const { id = 'amel' } = facts;
  const user = {
    id,
    name: id,
    phone: `+${id}`,
    isOwner: false,
    roles: [],
    permissions: new Set<string>(),
    branchIds: [],
    twoFactorEnabled: false,
    hasPassword: true,
    passwordChangeRequired: false,
    ...facts,
  };
  return { accessToken: id, user, tenant: { id: 'shop', name: 'Atelier' }, device: { id: 'counter' } };
}
