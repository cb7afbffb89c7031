import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import { service } from '#core/providers/index.ts';
import { queryOfWorkplace } from '#core/shop/shop-query.ts';
import { isOnlineProvider, syncStatusProvider } from '#core/sync/sync-status.ts';

const otherDevicesProvider = queryOfWorkplace('otherDevices', 0, (read, { deviceId }) =>
  countRows(read, sql`${devices} WHERE id <> ${deviceId} AND revoked_at IS NULL`),
);

/** Since when nobody knows here what the shop's other devices do. Undefined while they are heard, and if there are none. */
export const unheardSinceProvider = service(
  'unheardSince',
  (ref): number | undefined => {
    const isAlone = ref.watch(otherDevicesProvider).data === 0;
    return isAlone || ref.watch(isOnlineProvider) ? undefined : ref.watch(syncStatusProvider).lastSyncedAt;
  },
  { whileWatched: true },
);
