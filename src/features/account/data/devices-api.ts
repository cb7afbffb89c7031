import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { url } from '#core/api/url.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { objectOf, objectsOf, textOf, timeOf, wholeOf } from '#core/data/json-values.ts';
import { service } from '#core/providers/index.ts';

/** A device that is signed in to the shop. */
export interface DeviceSession {
  readonly id: string;
  readonly name: string;
  readonly platform: string;
  readonly deviceCode: string | undefined;
  readonly model: string | undefined;
  readonly appVersion: string | undefined;
  readonly userName: string | undefined;
  readonly isSharedCounter: boolean;
  readonly isCurrent: boolean;
  readonly lastSeenAt: number | undefined;
  readonly lastSyncAt: number | undefined;
  readonly pendingChanges: number;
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

const most = 500;

/** Lists and signs out devices: `container.read(devicesApiProvider).ownDevices()`. */
export const devicesApiProvider = service('devicesApi', (ref) =>
  createDevicesApi(ref.watch(apiClientProvider)),
);

function createDevicesApi(client: ApiClient) {
  return {
    async ownDevices(): Promise<DeviceSession[]> {
      return readDevices(asObject(await client.call({ path: '/api/v1/me/devices' })));
    },
    /** The devices of all members, for those who manage the team. */
    async shopDevices(): Promise<DeviceSession[]> {
      const devices: DeviceSession[] = [];
      let cursor: string | undefined;
      do {
        const query = { limit: 100, cursor };
        const page = asObject(await client.call({ path: '/api/v1/devices', query }));
        devices.push(...readDevices(page));
        cursor = textOf(page.next_cursor);
      } while (cursor && devices.length < most);
      return devices;
    },
    async devicesOf(memberId: string): Promise<DeviceSession[]> {
      return readDevices(asObject(await client.call({ path: url`/api/v1/users/${memberId}/devices` })));
    },
    async revoke(id: string, { scope, reason = '', wipe = false }: Revocation): Promise<void> {
      const order = scope === 'offline_access' ? { reason: reason.trim() || undefined, wipe } : {};
      await client.call({ method: 'DELETE', path: url`/api/v1/devices/${id}`, body: { scope, ...order } });
    },
  };
}

function readDevices({ data }: JsonObject): DeviceSession[] {
  return objectsOf(data).map(readDevice);
}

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
