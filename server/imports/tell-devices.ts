import type { ServerContext } from '../context.ts';
import { currentVersion } from '../sync/pull.ts';

/** Makes the devices of a shop sync after changes that the server made by itself. */
export async function tellDevices({ database, channels }: ServerContext, tenantId: string): Promise<void> {
  channels.nudge(tenantId, await currentVersion(database, tenantId), undefined);
}
