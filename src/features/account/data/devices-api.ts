/*
 * Reads the lists of signed-in devices from the server and ends the access of one of them. Each
 * answer goes through `readDevice`, which turns loosely typed JSON into a `DeviceSession`, so the
 * screens do not deal with the server's field names. The lists for one member come in a single
 * call, while the list for the shop is collected page by page. No list is kept here: after
 * `revoke`, the caller has to ask again to see the change.
 */
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { done, listIn } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { objectOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import { service } from '#core/providers/index.ts';

/** A device that is signed in to the shop. */
export interface DeviceSession {
  readonly id: string;
  readonly name: string;
  /**
   * Kept as the server's own text rather than a fixed set, so an unknown platform does not break
   * the list.
   */
  readonly platform: string;
  readonly deviceCode: string | undefined;
  readonly model: string | undefined;
  readonly appVersion: string | undefined;
  readonly userName: string | undefined;
  readonly isSharedCounter: boolean;
  readonly isCurrent: boolean;
  readonly lastSeenAt: number | undefined;
  readonly lastSyncAt: number | undefined;
  /**
   * 0 when the server gives no number, so 0 does not prove that nothing is waiting on the device.
   */
  readonly pendingChanges: number;
  /**
   * Undefined as long as the device has not been shut out; the row hides its buttons by this.
   */
  readonly revokedAt: number | undefined;
}

/** `logout`: the device has to sign in again when it is next online. `offline_access`: it is shut out. */
export type RevokeScope = 'logout' | 'offline_access';

interface Revocation {
  readonly scope: RevokeScope;
  readonly reason?: string;
  /** Whether the device should erase its data. */
  readonly wipe?: boolean;
}

/**
 * Checked between pages, so it stops further loading but does not cut the list. After pages of
 * 100, 100, 100, 100 and 99 devices the total is 499, and one more page is still fetched if there
 * is a cursor.
 */
const most = 500;

/** Lists and signs out devices: `container.read(devicesApiProvider).ownDevices()`. */
export const devicesApiProvider = service('devicesApi', (ref) =>
  createDevicesApi(ref.watch(apiClientProvider)),
);

function createDevicesApi(client: ApiClient) {
  return {
    ownDevices: (): Promise<DeviceSession[]> =>
      client.call({ path: '/api/v1/me/devices', read: readDevices }),
    /** The devices of all members, for those who manage the team. */
    async shopDevices(): Promise<DeviceSession[]> {
      const devices: DeviceSession[] = [];
      // Undefined for the first page; afterwards the server's `next_cursor`. The loop ends when an
      // answer brings none.
      let cursor: string | undefined;
      do {
        const query = { limit: 100, cursor };
        const page = await client.call({ path: '/api/v1/devices', query, read: readPage });
        devices.push(...page.devices);
        cursor = page.next;
      } while (cursor && devices.length < most);
      return devices;
    },
    devicesOf: (memberId: string): Promise<DeviceSession[]> =>
      client.call({ path: url`/api/v1/users/${memberId}/devices`, read: readDevices }),
    async revoke(id: string, { scope, reason = '', wipe = false }: Revocation): Promise<void> {
      // The reason and the wipe belong to `offline_access` alone. `{ scope: 'logout', reason: '',
      // wipe: false }` becomes `{ scope: 'logout' }`. A reason of blanks is trimmed to nothing and
      // becomes undefined, while `wipe` is given explicitly even when false.
      const order = scope === 'offline_access' ? { reason: reason.trim() || undefined, wipe } : {};
      const body = { scope, ...order };
      await client.call({ method: 'DELETE', path: url`/api/v1/devices/${id}`, body, read: done });
    },
  };
}

const readDevices = (answer: unknown) => listIn(answer).map(readDevice);

/**
 * Reads the same answer twice: once for its devices and once for the cursor beside them.
 */
const readPage = (answer: unknown) => ({
  devices: readDevices(answer),
  next: textOf(objectOf(answer).next_cursor),
});

/**
 * Only `id` is required, as rows are keyed by it and `revoke` needs it. The other fields fall back
 * to an empty text, false, 0 or undefined, so an incomplete entry can still be listed. For the
 * pending changes `pending_ops_reported` comes first, and because of `??` a reported 0 wins over a
 * `pending_ops` of 4.
 */
function readDevice(device: JsonObject): DeviceSession {
  return {
    id: required(device, 'id', 'text'),
    name: textOf(device.name) ?? '',
    platform: textOf(device.platform) ?? '',
    deviceCode: textOf(device.device_code),
    model: textOf(device.model),
    appVersion: textOf(device.app_version),
    userName: textOf(objectOf(device.user).name),
    isSharedCounter: device.is_shared_counter === true,
    isCurrent: device.is_current === true,
    lastSeenAt: timeOf(device.last_seen_at),
    lastSyncAt: timeOf(device.last_sync_at),
    pendingChanges: wholeOf(device.pending_ops_reported ?? device.pending_ops) ?? 0,
    revokedAt: timeOf(device.revoked_at),
  };
}
