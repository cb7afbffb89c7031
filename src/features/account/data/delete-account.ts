import { ApiError, isRefusal } from '#core/api/api-error.ts';
import type { OwnSecret } from '#core/auth/auth-api.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { sessionStoresProvider } from '#core/auth/session-stores.ts';
import type { Ref } from '#core/providers/index.ts';
import { accountApiProvider } from './account-api.ts';

/**
 * Ends the signed-in member's account, or the owner's whole shop, and has this device erased. The wish is noted before it is
 * sent: should the answer be lost, the device is erased once the server refuses the session because of it.
 */
export async function deleteAccount(
  ref: Pick<Ref, 'read'>,
  scope: 'account' | 'shop',
  secret: OwnSecret,
): Promise<void> {
  const userId = ref.read(currentSessionProvider)?.user.id;
  if (!userId) return;
  const stores = ref.read(sessionStoresProvider);
  await stores.writeDeletionWish({ userId, scope });
  try {
    await ref.read(accountApiProvider).requestDeletion(scope, secret);
  } catch (error) {
    // A session that is refused may have ended by this very wish.
    const isOff = isRefusal(error) && !(error instanceof ApiError && error.kind === 'unauthenticated');
    if (isOff) await stores.writeDeletionWish(undefined);
    throw error;
  }
  const reason = scope === 'shop' ? 'shopDeleted' : 'accountDeleted';
  await ref.read(sessionActionsProvider).signOut(reason, { wipe: true });
}
