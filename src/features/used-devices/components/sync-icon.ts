import { mdiAlertCircleOutline, mdiCloudUploadOutline } from '@mdi/js';
import type { UsedDevice } from '../data/stock/used-device.ts';

type Marked = Pick<UsedDevice, 'localDirty' | 'localRejected'>;

/** An icon if the last change was refused by the server or has not been sent yet. */
export function syncIcon({ localDirty, localRejected }: Marked): string | undefined {
  if (localRejected) return mdiAlertCircleOutline;
  return localDirty ? mdiCloudUploadOutline : undefined;
}
