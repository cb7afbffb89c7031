import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { serialKey } from '#features/cases/data/index.ts';
import { listUsedDevices, type UsedDevice } from './used-device.ts';
import { filteredBy } from './used-device-list.ts';

export const statusesForSale: readonly UsedDeviceStatus[] = ['in_stock', 'reserved'];

export function isForSale({ status }: Pick<UsedDevice, 'status'>): boolean {
  return statusesForSale.includes(status);
}

const MOST_SHOWN = 200;

/** What the counter can sell, by search, the last bought first. */
export function listDevicesForSale(read: Reader, viewer: Viewer, search: string): Promise<UsedDevice[]> {
  const found = filteredBy(viewer, { search }, 0);
  return listUsedDevices(read, every(found, sql`status IN ${statusesForSale}`), MOST_SHOWN, viewer);
}

/** The device with a scanned or typed code, its reference or its IMEI, whatever became of it. */
export async function findDeviceByCode(
  read: Reader,
  viewer: Viewer,
  code: string,
): Promise<UsedDevice | undefined> {
  const text = withoutMarks(code).trim();
  if (!text) return undefined;
  const found = sql`(reference = ${text} COLLATE NOCASE OR ${serialKey(sql`serial_imei`)} = ${serialKey(sql`${text}`)})`;
  // One that the shop has bought twice is there as it was bought last.
  return (await listUsedDevices(read, every(filteredBy(viewer, {}, 0), found), 1, viewer))[0];
}
