import { serverSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';

/** Whom the server has notifications for. Nobody while it does not know who is signed in. */
export const listeningMemberProvider = service('listeningMember', (ref) => {
  const session = ref.watch(serverSessionProvider);
  return session && `${session.tenantId}/${session.userId}`;
});
