/*
 * Declares the lines of a sale, for a part, a used device or an article known by name alone.
 */
import { priceTiers } from '#core/codes/sales.ts';
import { boolean, code, integer, money, nullable, shownTo, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Lines can be created but not changed, and not as offline operations, although the parent sales
 * table allows those. qty must be given here, while in quote_lines it falls back to 1.
 */
export const saleLines = syncedTable('sale_lines', {
  since: 11,
  sync: {
    order: 27,
    operations: ['create'],
    offline: [],
    scope: { via: 'saleId', parent: 'sales' },
    policy: 'appendOnly',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    saleId: uuid(),
    partId: nullable(uuid()),
    usedDeviceId: nullable(uuid()),
    name: string(),
    sku: nullable(string()),
    qty: integer(),
    unitPrice: money(),
    unitCost: shownTo(['parts.view_buy_price'], money({ default: 0 }), { since: 15 }),
    lineTotal: money(),
    priceTier: code(priceTiers, { default: 'retail' }),
    priceOverridden: boolean({ default: false }),
  },
  indexes: [['saleId'], ['partId'], ['usedDeviceId']],
});
