import { appDatabaseProvider } from '#core/db/app-database.ts';
import { live, type Ref } from '#core/providers/index.ts';
import { localDataOwner } from '#core/sync/local-shop-data.ts';
import { backupOf } from '../local-backup.ts';
import { sealedForSupport } from './sealed-for-support.ts';
import { supportExportKeyConfigProvider } from './support-key.ts';

/** Whether the support could bring back what is on this device. */
export const canExportForSupportProvider = live('canExportForSupport', (ref) => {
  const key = ref.watch(supportExportKeyConfigProvider);
  return ref
    .watch(appDatabaseProvider)
    .watch(async (read) => key !== undefined && (await localDataOwner(read)) !== undefined);
});

/** What this device knows of the shop whose data it holds, whoever is signed in, in a file for the support alone. */
export async function buildSupportArchive(ref: Pick<Ref, 'read'>): Promise<Blob> {
  const key = ref.read(supportExportKeyConfigProvider);
  const shop = await localDataOwner(ref.read(appDatabaseProvider));
  if (!key || !shop) throw new Error('No support key or no shop to export');
  return backupOf(ref, shop, await sealedForSupport(key));
}
