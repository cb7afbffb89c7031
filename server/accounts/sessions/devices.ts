import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { isValidId } from '#core/data/new-id.ts';
import { uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { devices } from '#core/db/tables/devices.ts';
import { hashOf } from '../../http/hash.ts';
import { invalid } from '../../http/refusal.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

export type Device = Row<typeof devices>;

/** A device as it describes itself when somebody signs in on it. */
export interface DeviceDescription {
  /** The id that the device gave itself. */
  readonly id: string;
  readonly about: Pick<Device, 'name' | 'platform' | 'model' | 'osVersion' | 'appVersion'>;
}

export function deviceIn(body: JsonObject): DeviceDescription {
  const device = required(body, 'device', 'object');
  const id = required(device, 'id', 'text').toLowerCase();
  const platform = devices.columns.platform.readCode?.(required(device, 'platform', 'text'));
  if (!isValidId(id)) throw invalid({ device: 'id: expected a UUID' });
  if (!platform) throw invalid({ device: 'platform: unknown' });
  const text = (field: string) => optional(device, field, 'text')?.slice(0, 100) ?? null;
  return {
    id,
    about: {
      platform,
      name: text('name') ?? platform,
      model: text('model'),
      osVersion: text('os_version'),
      appVersion: text('app_version'),
    },
  };
}

/** Makes the device one of the shop's, also after it was revoked: whoever signs in proves that they may. */
export async function admitDevice(
  shop: ShopWriter,
  { id, about }: DeviceDescription,
  userId: string,
): Promise<Device> {
  const seen = { ...about, userId, lastSeenAt: shop.now };
  const known = (await shop.read(devices, id)) ?? (await shop.read(devices, secondId(id, shop)));
  if (known) {
    const welcome = { revokedAt: null, revokedBy: null, revokeReason: null, wipeRequested: false };
    await shop.update(devices, known.id, { ...seen, ...welcome });
    return (await shop.read(devices, known.id))!;
  }
  const others = await shop.tx.all(
    sql`SELECT device_code FROM ${devices} WHERE tenant_id = ${shop.tenantId}`,
    pick(devices, 'deviceCode'),
  );
  const isTaken = await shop.tx.first(sql`SELECT id FROM ${devices} WHERE id = ${id}`, { id: uuid() });
  const made = await shop.create(devices, {
    ...seen,
    id: isTaken ? secondId(id, shop) : id,
    deviceCode: String(others.length + 1).padStart(2, '0'),
    // A shop's first device is the one on its counter.
    isSharedCounter: others.length === 0,
  });
  return (await shop.read(devices, made))!;
}

/** The id of a device in a shop when another shop knows it already, as its owner works in both. */
function secondId(id: string, { tenantId }: ShopWriter): string {
  const hex = Buffer.from(hashOf(id, tenantId), 'base64url').toString('hex');
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `8${hex.slice(13, 16)}`,
    `8${hex.slice(17, 20)}`,
    hex.slice(20, 32),
  ].join('-');
}
