import { readTexts } from '#core/data/json.ts';
import { rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { readFunctionalChecks } from '#features/cases/data/index.ts';

const columns = {
  ...pick(
    usedDevices,
    'id',
    'reference',
    'status',
    'purchasePrice',
    'askingPrice',
    'purchasedAt',
    'currency',
  ),
  ...pick(
    usedDevices,
    'brand',
    'model',
    'color',
    'storage',
    'serialImei',
    'note',
    'localDirty',
    'localRejected',
  ),
  ...pick(usedDevices, 'condition', 'checks', 'sellerDataPurgedAt'),
  ...pick(usedDevices, 'sellerName', 'sellerPhone', 'sellerIdType', 'sellerIdNumber'),
};

type Stored = Pick<Row<typeof usedDevices>, keyof typeof columns>;

/** A device that the shop bought, as its pages show it. */
export type UsedDevice = ReturnType<typeof asShownTo>;

/** Who sold it. Their number is shown whole only by `revealIdNumber`, which writes down who looked. */
interface Seller extends Pick<Stored, 'sellerName' | 'sellerPhone' | 'sellerIdType'> {
  readonly idNumberEnd: string | undefined;
}

export const usedDeviceProvider = shopQueryBy('usedDevice', undefined, async (read, viewer, id: string) =>
  (await listUsedDevices(read, every(rowsInReach(viewer, 'd'), sql`d.id = ${id}`), 1, viewer)).at(0),
);

/** The devices `d` that meet a condition, the last bought first. */
export async function listUsedDevices(read: Reader, where: Sql, limit: number, viewer: Viewer) {
  const rows = await read.all(
    sql`SELECT * FROM ${usedDevices} d WHERE ${where} ORDER BY purchased_at DESC, id DESC LIMIT ${limit}`,
    columns,
  );
  return rows.map((row) => asShownTo(viewer, row));
}

/** Members take turns on a device: it can know sellers and prices that this one may not. */
function asShownTo({ seesCosts, seesSellers }: Viewer, row: Stored) {
  const { condition, checks, sellerName, sellerPhone, sellerIdType, sellerIdNumber, ...device } = row;
  const seller = { sellerName, sellerPhone, sellerIdType, idNumberEnd: endOfIdNumber(sellerIdNumber) };
  return {
    ...device,
    condition: readTexts(condition),
    checks: readFunctionalChecks(checks),
    purchasePrice: seesCosts || seesSellers ? device.purchasePrice : 0,
    seller: seesSellers ? (seller satisfies Seller) : undefined,
  };
}

/** Enough of it to know the document again by. */
export function endOfIdNumber(number: string | null): string | undefined {
  return number?.replace(/\s/g, '').slice(-4) || undefined;
}

type Described = Pick<Stored, 'brand' | 'model' | 'storage' | 'color'>;

/** `Samsung A52`, `128 Go` and `Noir`, as far as they are known. */
export function usedDeviceFacts({ brand, model, storage, color }: Described): string[] {
  const make = [brand, model].filter(Boolean).join(' ');
  return [make, storage, color].flatMap((fact) => fact || []);
}

/** `Samsung A52 · 128 Go · Noir` */
export function usedDeviceLabel(device: Described): string {
  return usedDeviceFacts(device).join(' · ');
}

/** The 15 digits of an IMEI in the groups in which it is read out; another serial number as it is. */
export function formatImei(serial: string | null): string {
  const digits = (serial ?? '').replace(/\s/g, '');
  return /^\d{15}$/.test(digits) ? digits.replace(/^(..)(.{6})(.{6})/, '$1 $2 $3 ') : (serial ?? '');
}
