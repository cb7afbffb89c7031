import type { ServerContext } from '../context.ts';
import { currentVersion } from '../sync/pull.ts';

/** Lets the devices of a shop fetch what came about without a request of theirs. */
export async function tellDevices({ database, channels }: ServerContext, tenantId: string): Promise<void> {
  channels.nudge(tenantId, await currentVersion(database, tenantId), undefined);
}
