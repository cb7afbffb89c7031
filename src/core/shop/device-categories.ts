import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import type { Text } from '#core/l10n/text.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** A kind of device that the shop repairs. */
export interface DeviceCategory {
  readonly id: string;
  readonly name: Text;
  /** The name of its picture, which also stands for a family of devices: `phone`, `treadmill`. */
  readonly icon: string;
}

/** The categories in use, in the shop's order. New devices get the first one. */
export const deviceCategoriesProvider = shopQuery('deviceCategories', [], listDeviceCategories);

export async function listDeviceCategories(read: Reader, { tenantId }: OfShop): Promise<DeviceCategory[]> {
  const rows = await read.all(
    sql`SELECT * FROM ${deviceCategories} WHERE ${liveRowsOf(tenantId)} AND is_active ORDER BY sort_order, name`,
    deviceCategories,
  );
  return rows.map(({ id, name, icon, nameI18n }) => ({ id, icon, name: storedText(name, nameI18n) }));
}
