import { appDatabaseProvider } from '#core/db/app-database.ts';
import { live, type Ref } from '#core/providers/index.ts';
import { localDataOwner } from '#core/sync/local-shop-data.ts';
import { backupOf } from '../local-backup.ts';
import { sealedForSupport } from './sealed-for-support.ts';
import { supportExportKeyConfigProvider } from './support-key.ts';

/** Whether this device can make a file for the support: there is a key, and data to save. */
export const canExportForSupportProvider = live('canExportForSupport', (ref) => {
  const key = ref.watch(supportExportKeyConfigProvider);
  return ref
    .watch(appDatabaseProvider)
    .watch(async (read) => key !== undefined && (await localDataOwner(read)) !== undefined);
});

/** The data of the shop on this device, in a file that only the support can open. It does not matter who is signed in. */
export async function buildSupportArchive(ref: Pick<Ref, 'read'>): Promise<Blob> {
  const key = ref.read(supportExportKeyConfigProvider);
  const shop = await localDataOwner(ref.read(appDatabaseProvider));
  if (!key || !shop) throw new Error('No support key or no shop to export');
  return backupOf(ref, shop, await sealedForSupport(key));
}
