import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { type Rule, through } from '../settle.ts';

/** A used device leaves the stock with its sale, and returns when that is voided. */
export const soldDevices: Rule = {
  follows: [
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
    const byDevice = groupBy(lines, ({ usedDeviceId }) => usedDeviceId);
    for (const device of await shop.find(usedDevices, sql`id IN ${ids}`)) {
      const line = byDevice.get(device.id)?.find(({ saleId }) => soldAt.has(saleId));
      const isBack = !line && device.status === 'sold';
      await shop.updateIfChanged(usedDevices, device, {
        status: line ? 'sold' : isBack ? 'in_stock' : device.status,
        saleLineId: line?.id ?? null,
        soldAt: line ? soldAt.get(line.saleId)! : null,
      });
    }
  },
};
