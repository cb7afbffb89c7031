import { ApiError } from '#core/api/api-error.ts';
import { localWipeProvider, requestWipe } from '#core/auth/local-wipe.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import type { Ref } from '#core/providers/index.ts';
import { claimLocalData, localDataOwner, ShopSwitchBlocked } from './local-shop-data.ts';
import { readState } from './sync-state.ts';

/**
 * Whether the data on this device belong to the signed-in shop. Those of another shop are replaced once all of its work has
 * been sent; until then the user has to decide. Fails when this cannot be told, for instance while the host is gone: a later
 * try finds everything unchanged.
 */
export async function ownsLocalData(ref: Pick<Ref, 'read' | 'set'>): Promise<boolean> {
  const database = ref.read(appDatabaseProvider);
  const shop = ref.read(syncSessionProvider)?.tenantId;
  // The member has signed out since the pass began.
  if (!shop) throw new ApiError('cancelled', 'request_cancelled');
  if ((await readState(database, 'tenant_id')) === shop) return true;
  const owner = await localDataOwner(database);
  if (owner !== undefined && owner !== shop && ref.read(localWipeProvider).reason) return false;
  try {
    await makeLocalDataOf(ref, shop);
    return true;
  } catch (error) {
    if (!(error instanceof ShopSwitchBlocked)) throw error;
    // Should storing the question fail, the next pass asks again.
    await requestWipe(ref, 'other_shop').catch(() => {});
    return false;
  }
}

/** Hands this device over to the shop, where no work of another is left to send. The other shop's photos are deleted too. */
export async function makeLocalDataOf(ref: Pick<Ref, 'read'>, tenantId: string): Promise<void> {
  const former = await claimLocalData(ref.read(appDatabaseProvider), tenantId);
  if (former)
    await ref
      .read(fileStoreProvider)
      .delete(`attachments/${former}`)
      .catch(() => {});
}
