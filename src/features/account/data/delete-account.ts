import { ApiError, isRefusal } from '#core/api/api-error.ts';
import type { OwnSecret } from '#core/auth/auth-api.ts';
import { currentSessionProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { sessionStoresProvider } from '#core/auth/session-stores.ts';
import type { Ref } from '#core/providers/index.ts';
import { accountApiProvider } from './account-api.ts';

/**
 * Deletes the member's account or the owner's whole shop, and erases this device. The request is also stored on the
 * device before it is sent. If the answer gets lost, the device is still erased as soon as the server says that the
 * session has ended.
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
    // An "unauthenticated" error can mean that the account has already been deleted.
    const isOff = isRefusal(error) && !(error instanceof ApiError && error.kind === 'unauthenticated');
    if (isOff) await stores.writeDeletionWish(undefined);
    throw error;
  }
  const reason = scope === 'shop' ? 'shopDeleted' : 'accountDeleted';
  await ref.read(sessionActionsProvider).signOut(reason, { wipe: true });
}
