import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { laborPriceList } from '#core/db/tables/labor-price-list.ts';
import { shopQuery } from '#core/shop/shop-query.ts';

const shape = pick(laborPriceList, 'id', 'repairLabel', 'price', 'deviceCategoryId', 'brand', 'model');

/** A line of the shop's price list: what the labour for one kind of repair costs. */
export type LaborPriceLine = Shaped<typeof shape>;

export const laborPriceLinesProvider = shopQuery('laborPriceLines', [], (read, { tenantId }) =>
  read.all(sql`SELECT * FROM ${laborPriceList} WHERE ${liveRowsOf(tenantId)} AND is_active`, shape),
);
