import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { isForSale } from '#features/used-devices/data/index.ts';
import { type Rule, through } from '../settle.ts';

/**
 * Marks a used device as sold by its sale, and puts it back into the stock if that sale is voided. If several sales
 * contain it, the first that reached the server counts.
 */
export const soldDevices: Rule = {
  follows: [
    // A device that was sold can come back, for example from the authorities.
    through(usedDevices, 'id'),
    through(saleLines, 'usedDeviceId'),
    {
      table: sales,
      concerned: (ids) =>
        sql`SELECT used_device_id AS id FROM ${saleLines} WHERE sale_id IN ${ids} AND used_device_id IS NOT NULL`,
    },
  ],
  async bringUpToDate(shop, ids) {
    const lines = await shop.find(saleLines, sql`used_device_id IN ${ids}`);
    const sold = await shop.find(
      sales,
      sql`id IN ${lines.map(({ saleId }) => saleId)} AND status = 'completed'`,
    );
    const soldAt = new Map(sold.map((sale) => [sale.id, sale.soldAt]));
    const standing = lines
      .filter(({ saleId }) => soldAt.has(saleId))
      .sort((one, other) => one.syncVersion - other.syncVersion);
    const byDevice = groupBy(standing, ({ usedDeviceId }) => usedDeviceId);
    for (const device of await shop.find(usedDevices, sql`id IN ${ids}`)) {
      // The device left the shop in some other way than by a sale.
      if (!isForSale(device) && device.status !== 'sold') continue;
      const own = byDevice.get(device.id) ?? [];
      const line = own.find(({ id }) => id === device.saleLineId) ?? own[0];
      await shop.updateIfChanged(usedDevices, device, {
        status: line ? 'sold' : device.status === 'sold' ? 'in_stock' : device.status,
        saleLineId: line?.id ?? null,
        soldAt: line ? soldAt.get(line.saleId)! : null,
      });
    }
  },
};
