import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { sellerRetentionSetting } from '#core/shop/seller-retention.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { inShop } from '../in-shop.ts';
import { forgetWhatWasSent } from '../store/forget-what-was-sent.ts';

const nobody = {
  sellerName: null,
  sellerPhone: null,
  sellerIdType: null,
  sellerIdNumber: null,
  sellerIdAttachmentId: null,
  sellerSignatureId: null,
};

/**
 * Deletes the data of sellers of used devices after the time that is stated on their slips. The data is kept while the
 * authorities hold a device, because they may still ask for it.
 */
export async function forgetSellers(context: ServerContext, tenantId: string): Promise<void> {
  const { database, files, now } = context;
  const months = sellerRetentionSetting.of(await readTenantSettings(database, tenantId));
  if (months < 1) return;
  // Two months after 31 December is the end of February, not early March.
  const end = sql`unixepoch(purchased_at / 1000, 'unixepoch', ${`+${months} months`}, 'floor') * 1000`;
  const overdue = sql`seller_data_purged_at IS NULL AND status <> 'seized' AND ${end} <= ${now()}`;
  if ((await countRows(database, sql`${usedDevices} WHERE tenant_id = ${tenantId} AND ${overdue}`)) === 0)
    return;

  const papers = await inShop(context, tenantId, async (shop) => {
    const devices = await shop.find(usedDevices, overdue);
    for (const { id } of devices) {
      await shop.update(usedDevices, id, { ...nobody, sellerDataPurgedAt: shop.now });
    }
    await forgetWhatWasSent(shop, devices);
    const theirs = await shop.find(attachments, sql`attachable_id IN ${devices.map(({ id }) => id)}`);
    for (const { id } of theirs) await shop.delete(attachments, id);
    return theirs;
  });
  for (const paper of papers) await files.delete(nameOf(paper));
}
