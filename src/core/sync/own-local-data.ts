import { ApiError } from '#core/api/api-error.ts';
import { localWipeProvider, requestWipe } from '#core/auth/local-wipe.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import type { Ref } from '#core/providers/index.ts';
import { claimLocalData, localDataOwner, ShopSwitchBlocked } from './local-shop-data.ts';
import { readState } from './sync-state.ts';

/**
 * Whether this device's data are the signed-in shop's. Another shop's make way when nothing of them is left to send; otherwise
 * the person has to decide. Fails where nobody can tell, as while the host is lost: a later try finds all as it was.
 */
export async function ownsLocalData(ref: Pick<Ref, 'read' | 'set'>): Promise<boolean> {
  const database = ref.read(appDatabaseProvider);
  const shop = ref.read(syncSessionProvider)?.tenantId;
  // Signed out since the pass began.
  if (!shop) throw new ApiError('cancelled', 'request_cancelled');
  if ((await readState(database, 'tenant_id')) === shop) return true;
  const owner = await localDataOwner(database);
  if (owner !== undefined && owner !== shop && ref.read(localWipeProvider).reason) return false;
  try {
    await makeLocalDataOf(ref, shop);
    return true;
  } catch (error) {
    if (!(error instanceof ShopSwitchBlocked)) throw error;
    // It is asked now, and again after a restart: by what was stored, or by the next pass.
    await requestWipe(ref, 'other_shop').catch(() => {});
    return false;
  }
}

/** Makes this device's data this shop's, where no work of another is left to send. The photos of that go too. */
export async function makeLocalDataOf(ref: Pick<Ref, 'read'>, tenantId: string): Promise<void> {
  const former = await claimLocalData(ref.read(appDatabaseProvider), tenantId);
  if (former)
    await ref
      .read(fileStoreProvider)
      .delete(`attachments/${former}`)
      .catch(() => {});
}
