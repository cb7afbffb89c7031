import { mdiAlertCircleOutline, mdiCloudUploadOutline } from '@mdi/js';
import type { UsedDevice } from '../data/stock/used-device.ts';

type Marked = Pick<UsedDevice, 'localDirty' | 'localRejected'>;

/** Whether the shop has still to hear of the last change, or refused it. */
export function syncIcon({ localDirty, localRejected }: Marked): string | undefined {
  if (localRejected) return mdiAlertCircleOutline;
  return localDirty ? mdiCloudUploadOutline : undefined;
}
