/*
 * Derives the writer from the watched permissions and session. Without a session, `userIds` is
 * empty and the discount limit and status targets are undefined, while `may` still answers from
 * the permission set alone.
 */
import { currentPermissionsProvider, currentSessionProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import type { Writers } from './asked.ts';

/** The signed-in member, as somebody who changes the shop's rows. */
export const signedInWriterProvider = service('signedInWriter', (ref): Writers => {
  const permissions = ref.watch(currentPermissionsProvider);
  const user = ref.watch(currentSessionProvider)?.user;
  return {
    userIds: user ? [user.id] : [],
    may: (permission) => permissions.has(permission),
    highestDiscount: user?.highestDiscount,
    statusTargets: user?.statusTargets,
  };
});
