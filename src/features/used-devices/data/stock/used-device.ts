import { readTexts } from '#core/data/json.ts';
import { liveRowsOf, rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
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

/** A used device as lists and its page show it. */
export type UsedDevice = ReturnType<typeof asShownTo>;

/**
 * The seller, with only the end of their document number. `revealIdNumber` shows all of it, and records who looked.
 */
interface Seller extends Pick<Stored, 'sellerName' | 'sellerPhone' | 'sellerIdType'> {
  readonly idNumberEnd: string | undefined;
}

export const usedDeviceProvider = shopQueryBy('usedDevice', undefined, async (read, viewer, id: string) =>
  (await listUsedDevices(read, every(rowsInReach(viewer, 'd'), sql`d.id = ${id}`), 1, viewer)).at(0),
);

/** The id of the sale that a device went with. */
export const saleOfDeviceProvider = shopQueryBy(
  'saleOfUsedDevice',
  undefined,
  async (read, { tenantId }, id: string) => {
    const line = sql`${saleLines} l JOIN ${usedDevices} d ON d.sale_line_id = l.id`;
    const sold = sql`SELECT l.sale_id FROM ${line} WHERE d.id = ${id} AND ${liveRowsOf(tenantId, 'l')}`;
    return (await read.first(sold, pick(saleLines, 'saleId')))?.saleId;
  },
);

export const latestFirst = sql`purchased_at DESC, id DESC`;

/** The devices `d` that meet a condition, latest purchases first. */
export function listUsedDevices(read: Reader, where: Sql, limit: number, viewer: Viewer) {
  return readUsedDevices(
    read,
    viewer,
    sql`SELECT * FROM ${usedDevices} d WHERE ${where} ORDER BY ${latestFirst} LIMIT ${limit}`,
  );
}

export async function readUsedDevices(read: Reader, viewer: Viewer, found: Sql) {
  return (await read.all(found, columns)).map((row) => asShownTo(viewer, row));
}

/** Leaves out costs and sellers that this member may not see. The device may hold them for a colleague. */
function asShownTo({ seesCosts, seesSellers }: Viewer, row: Stored) {
  const { condition, checks, sellerName, sellerPhone, sellerIdType, sellerIdNumber, ...device } = row;
  const seller = { sellerName, sellerPhone, sellerIdType, idNumberEnd: endOfIdNumber(sellerIdNumber) };
  return {
    ...device,
    condition: readTexts(condition),
    checks: readFunctionalChecks(checks),
    purchasePrice: seesCosts || seesSellers ? device.purchasePrice : null,
    seller: seesSellers ? (seller satisfies Seller) : undefined,
  };
}

/** The last four characters: enough to recognise the document. */
export function endOfIdNumber(number: string | null): string | undefined {
  return number?.replace(/\s/g, '').slice(-4) || undefined;
}

type Described = Pick<Stored, 'brand' | 'model' | 'storage' | 'color'>;

/** `Samsung A52 · 128 Go · Noir` */
export function usedDeviceLabel({ brand, model, storage, color }: Described): string {
  const make = [brand, model].filter(Boolean).join(' ');
  return [make, storage, color].filter(Boolean).join(' · ');
}

/** An IMEI in groups of digits, as people read it out. Other serial numbers stay as they are. */
export function formatImei(serial: string | null): string {
  const digits = (serial ?? '').replace(/\s/g, '');
  return /^\d{15}$/.test(digits) ? digits.replace(/^(..)(.{6})(.{6})/, '$1 $2 $3 ') : (serial ?? '');
}
