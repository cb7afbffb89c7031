/*
 * Reads one used device from the database and shapes it into the data of its purchase slip. The
 * row comes first, because a missing shop, device or price ends the work early. Next the seller's
 * fields are blanked for members without the permission, and then the settings, the shop and the
 * signature are loaded. Such a member gets a null `sellerName`, and `hasSellerSection` is then
 * false unless the data was purged.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { readObject, readTexts } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { users } from '#core/db/tables/users.ts';
import { attachmentStoreProvider } from '#core/files/attachment-store.ts';
import { currencyOf } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { sellerRetentionSetting } from '#core/shop/seller-retention.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { deviceLabel } from '../device-words.ts';
import { documentShopProvider } from '../document-shop.ts';
import { documentLocaleSetting } from '../print-settings.ts';
import type { PurchaseSlipData } from './purchase-slip.ts';

/**
 * Replaces the seller's data for members who may not see it. The device can still store it, because members share
 * devices.
 */
const hiddenSeller = {
  sellerName: null,
  sellerPhone: null,
  sellerIdType: null,
  sellerIdNumber: null,
};

/** The current data of a used device. Undefined if it does not exist, or if this device does not know its price. */
export async function loadPurchaseSlip(
  container: Container,
  deviceId: string,
): Promise<PurchaseSlipData | undefined> {
  const tenantId = container.read(shopIdProvider);
  // Without a shop there is nothing to limit the query to, so it is not run.
  if (!tenantId) return undefined;
  const database = container.read(appDatabaseProvider);
  // Both subqueries give null when the user or category is not found, so their columns are
  // nullable and the device still loads.
  const stored = await database.first(
    sql`SELECT d.*, (SELECT name FROM ${users} WHERE id = d.purchased_by) AS purchaser_name,
          (SELECT name FROM ${deviceCategories} WHERE id = d.device_category_id) AS category
        FROM ${usedDevices} d WHERE d.id = ${deviceId} AND ${liveRowsOf(tenantId, 'd')}`,
    { ...usedDevices.columns, purchaserName: nullable(string()), category: nullable(string()) },
  );
  if (!stored) return undefined;
  // A separate constant keeps the type narrowed to a number after the check. The spread below
  // would bring back the nullable one, so the price is set again there.
  const { purchasePrice } = stored;
  if (purchasePrice === null) return undefined;
  const knowsSellers = container.read(currentPermissionsProvider).has('used_devices.manage');
  // The nulls are spread last so that they win. Code below must read from `device`, since `stored`
  // still has the seller.
  const device = knowsSellers ? stored : { ...stored, ...hiddenSeller };
  const isErased = device.sellerDataPurgedAt !== null;
  // None of the three needs another, so they load together. The signature is not even fetched if
  // the seller's data is purged or hidden.
  const [settings, shop, signature] = await Promise.all([
    readTenantSettings(database, tenantId),
    container.load(documentShopProvider),
    isErased || !knowsSellers ? undefined : readSignature(container, deviceId),
  ]);
  // The spread comes first so that the fields after it replace raw columns, such as the condition
  // and checks, with their parsed values.
  return {
    ...device,
    purchasePrice,
    shop,
    zone: container.read(shopZoneProvider),
    currency: currencyOf(device.currency),
    label: deviceLabel(device, device.category),
    condition: readTexts(device.condition),
    conditionLanguage: documentLocaleSetting.of(settings) === 'ar' ? 'ar' : 'fr',
    checks: readObject(device.checks),
    sellerData: isErased
      ? undefined
      : {
          phone: device.sellerPhone?.trim() || undefined,
          idType: device.sellerIdType,
          idNumber: device.sellerIdNumber,
          signature,
        },
    retention: sellerRetentionSetting.of(settings),
  };
}

/**
 * The seller's signature. It may exist only on the device that bought the phone until that has synced. Without a
 * signature, the slip has space to sign by hand.
 */
async function readSignature(container: Container, deviceId: string) {
  // If there are several signatures, the newest one counts.
  const signature = await container.read(appDatabaseProvider).first(
    sql`SELECT id FROM ${attachments}
        WHERE attachable_id = ${deviceId} AND kind = 'signature_intake' AND ${notDeleted()}
        ORDER BY created_at DESC LIMIT 1`,
    pick(attachments, 'id'),
  );
  // A missing row and a file that cannot be read both end as no signature, so neither stops the
  // slip from loading.
  return (
    signature &&
    container
      .read(attachmentStoreProvider)
      .bytesFor(signature.id, 'full')
      .catch(() => undefined)
  );
}
