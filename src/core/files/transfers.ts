import { isOutOfReach } from '#core/api/api-error.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { textOf } from '#core/data/json-values.ts';
import { connectivityProvider } from '#core/device/capabilities.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { readTenantSettings, setting } from '#core/shop/tenant-settings.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { attachmentStoreProvider } from './attachment-store.ts';
import { makeRoom, removeForsaken } from './download-cache.ts';
import { filesContextProvider } from './files-context.ts';
import { itemSecretApiProvider } from './item-secrets/item-secret-api.ts';
import { sendItemSecrets } from './item-secrets/pending-item-secrets.ts';
import { casePhotos, partPhotos, prefetchThumbnails } from './prefetch-thumbnails.ts';
import { expenseReceiptStoreProvider } from './records/expense-receipts.ts';
import { sellerDocumentStoreProvider } from './records/seller-documents.ts';
import { uploadPending } from './uploads/upload-queue.ts';

/**
 * Sends the files and unlock codes that wait on this device, fetches thumbnails and makes room. It runs after each successful
 * sync; a call during a run joins it. `onNewRows` is called when the server has created rows for what it received.
 *
 *     await ref.read(transfersProvider)();
 */
export const transfersProvider = service('transfers', (ref) => {
  let running: Promise<void> | undefined;
  return (onNewRows = () => {}) => {
    running ??= transfer(ref, onNewRows).finally(() => {
      running = undefined;
    });
    return running;
  };
});

/** A step that fails is tried again in the next run. If the server cannot be reached, the remaining steps wait as well. */
async function transfer(ref: Pick<Ref, 'read'>, onNewRows: () => void): Promise<void> {
  const context = ref.read(filesContextProvider);
  const tenantId = context.session()?.tenantId;
  if (!tenantId) return;
  const steps = [
    async () => {
      const rights = ref.read(currentPermissionsProvider);
      const situation = {
        tenantId,
        seesCodes: rights.has('cases.view_secrets'),
        storesCodes: rights.has('cases.create') || rights.has('cases.edit'),
        now: ref.read(clockProvider)(),
      };
      if (await sendItemSecrets(context.database, ref.read(itemSecretApiProvider), situation)) onNewRows();
    },
    () => ref.read(sellerDocumentStoreProvider).sendWaiting(tenantId),
    () => ref.read(expenseReceiptStoreProvider).sendWaiting(tenantId),
    () => uploadPending(context, tenantId),
    () => prefetch(ref, tenantId),
    () => removeForsaken(context, tenantId),
    () => makeRoom(context, tenantId),
  ];
  for (const step of steps) {
    try {
      await step();
    } catch (error) {
      if (isOutOfReach(error)) return;
    }
  }
}

async function prefetch(ref: Pick<Ref, 'read'>, tenantId: string): Promise<void> {
  const context = ref.read(filesContextProvider);
  const policy = photoDownloadSetting.of(await readTenantSettings(context.database, tenantId));
  if (!mayPrefetch(policy, ref.read(connectivityProvider).isUnmetered())) return;
  const store = ref.read(attachmentStoreProvider);
  const viewer = ref.read(viewerProvider);
  const permissions = ref.read(currentPermissionsProvider);
  if (viewer && (permissions.has('cases.view_all') || permissions.has('cases.view_assigned'))) {
    await prefetchThumbnails(context, store, casePhotos(viewer));
  }
  await prefetchThumbnails(context, store, partPhotos(tenantId));
}

/** Whether photos are fetched in advance: `always` or `on_demand`. */
export const photoDownloadSetting = setting('sync.photo_download', textOf);

/** Follows the shop's setting. Without one, photos are only fetched in advance over Wi-Fi or cable. */
function mayPrefetch(policy: string | undefined, isUnmetered: boolean): boolean {
  return policy === 'always' || (policy !== 'on_demand' && isUnmetered);
}
