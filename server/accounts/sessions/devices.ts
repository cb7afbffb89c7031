import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { isValidId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { devices } from '#core/db/tables/devices.ts';
import type { users } from '#core/db/tables/users.ts';
import { insert } from '#core/db/write.ts';
import { hashOf } from '../../http/hash.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { deviceKeys } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Member } from '../member.ts';

export type Device = Row<typeof devices>;

/** How a device describes itself when somebody signs in. */
export interface DeviceDescription {
  /** The id that the device gave itself. */
  readonly id: string;
  /** A secret that only this device knows. Empty where an older app has not made one yet. */
  readonly key: string;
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
    key: optional(device, 'key', 'text') ?? '',
    about: {
      platform,
      name: text('name') ?? platform,
      model: text('model'),
      osVersion: text('os_version'),
      appVersion: text('app_version'),
    },
  };
}

/** The refusal that tells a device that it was shut out, and whether to erase its data. */
export function orderAgainst({ tenantId, wipeRequested }: Device): Refusal {
  return new Refusal(401, 'device_revoked', { meta: { wipe: wipeRequested, tenant_id: tenantId } });
}

/** The device that uses this id for itself, as each shop knows it. */
export async function devicesCalled(read: Reader, said: string | undefined): Promise<Device[]> {
  const all = await read.all(sql`SELECT * FROM ${devices}`, devices);
  return all.filter(({ id, tenantId }) => said === ownNameOf({ tenantId, deviceId: id }, said));
}

/** Registers the device in the shop. A device that was shut out can only be let in again by the owner. */
export async function admitDevice(
  shop: ShopWriter,
  device: DeviceDescription,
  { id: userId, isOwner }: Pick<Row<typeof users>, 'id' | 'isOwner'>,
): Promise<Device> {
  const id = await idIn(shop, device);
  const seen = { ...device.about, userId, lastSeenAt: shop.now };
  const known = await shop.read(devices, id);
  if (known) {
    if (known.revokedAt !== null && !isOwner) throw orderAgainst(known);
    const welcome = { revokedAt: null, revokedBy: null, revokeReason: null, wipeRequested: false };
    const isSharedCounter = known.isSharedCounter || known.userId !== userId;
    await shop.update(devices, id, { ...seen, ...welcome, isSharedCounter });
    return (await shop.read(devices, id))!;
  }
  const others = await shop.tx.all(
    sql`SELECT device_code FROM ${devices} WHERE tenant_id = ${shop.tenantId}`,
    pick(devices, 'deviceCode'),
  );
  await shop.create(devices, {
    ...seen,
    id,
    deviceCode: String(others.length + 1).padStart(2, '0'),
    // A shop's first device is taken for the one on its counter. So is any other on which a second member signs in.
    isSharedCounter: others.length === 0,
  });
  return (await shop.read(devices, id))!;
}

/**
 * The id of a device in a shop. Usually its own id. It gets another one if a second shop already knows that id, or if
 * the device cannot show the key that belongs to it: then it may be a stranger who only claims the id.
 */
async function idIn({ tx, tenantId }: ShopWriter, { id, key }: DeviceDescription): Promise<string> {
  const known = await tx.first(
    sql`SELECT tenant_id FROM ${devices} WHERE id = ${id}`,
    pick(devices, 'tenantId'),
  );
  const deviceId = known && known.tenantId !== tenantId ? madeUpId(id, tenantId) : id;
  const keyHash = hashOf(key);
  // The first device with this id stores its key. An older app has no key: its device keeps the id, and stores a key
  // after its update.
  if (key) await tx.run(sql`${insert(deviceKeys, { deviceId, keyHash })} ON CONFLICT DO NOTHING`);
  const ownKey = await tx.first(sql`SELECT * FROM ${deviceKeys} WHERE device_id = ${deviceId}`, deviceKeys);
  return !ownKey || ownKey.keyHash === keyHash ? deviceId : madeUpId(id, tenantId, key);
}

/**
 * The id that a device uses for itself in what it sends, if it really is this device. Apps always use the id that they
 * made up, even in a shop that stores the device under another one.
 */
export function ownNameOf(
  { tenantId, deviceId }: Pick<Member, 'tenantId' | 'deviceId'>,
  said: unknown,
): string {
  return typeof said === 'string' && madeUpId(said, tenantId) === deviceId ? said : deviceId;
}

function madeUpId(...parts: readonly string[]): string {
  const hex = Buffer.from(hashOf(...parts), 'base64url').toString('hex');
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `8${hex.slice(13, 16)}`,
    `8${hex.slice(17, 20)}`,
    hex.slice(20, 32),
  ].join('-');
}
