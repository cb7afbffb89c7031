import { serverSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';

/** The member whose notifications are loaded. Undefined if the server does not know who is signed in. */
export const listeningMemberProvider = service('listeningMember', (ref) => {
  const session = ref.watch(serverSessionProvider);
  return session && `${session.tenantId}/${session.userId}`;
});
