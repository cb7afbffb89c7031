import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';
import type { Reader } from '#core/db/database.ts';
import { type Portion, readPortion } from '#core/db/portion.ts';
import { every, sql } from '#core/db/sql.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { hasSerial } from '#features/cases/data/index.ts';
import { latestFirst, listUsedDevices, readUsedDevices, type UsedDevice } from './used-device.ts';
import { filteredBy } from './used-device-list.ts';

export const statusesForSale: readonly UsedDeviceStatus[] = ['in_stock', 'reserved'];

export function isForSale({ status }: Pick<UsedDevice, 'status'>): boolean {
  return statusesForSale.includes(status);
}

/** The devices that the counter can sell and that match the search, latest purchases first. */
export function readDevicesForSale(
  read: Reader,
  viewer: Viewer,
  { search, limit }: { search: string; limit: number },
): Promise<Portion<UsedDevice>> {
  const isFound = every(filteredBy(viewer, { search }, 0), sql`status IN ${statusesForSale}`);
  const all = sql`SELECT * FROM ${usedDevices} d WHERE ${isFound}`;
  return readPortion(read, { all, by: latestFirst, limit }, (first) => readUsedDevices(read, viewer, first));
}

/** The device with this reference or IMEI, even if it is no longer for sale. */
export async function findDeviceByCode(
  read: Reader,
  viewer: Viewer,
  code: string,
): Promise<UsedDevice | undefined> {
  const text = withoutMarks(toLatinDigits(code)).trim();
  if (!text) return undefined;
  const found = every(
    filteredBy(viewer, {}, 0),
    sql`reference = ${text} COLLATE NOCASE OR ${hasSerial(sql`serial_imei`, text)}`,
  );
  // If the shop has bought the same device twice, it is the purchase that can be sold, or the later one.
  const [forSale] = await listUsedDevices(read, every(found, sql`status IN ${statusesForSale}`), 1, viewer);
  return forSale ?? (await listUsedDevices(read, found, 1, viewer))[0];
}
