/*
 * Declares the priced lines of a quote, for a part or a free entry. A line can belong to one quote
 * item or, when quoteItemId is null, to the quote alone.
 */
import { priceTiers } from '#core/codes/sales.ts';
import { boolean, code, integer, money, nullable, shownTo, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * unitCost is shown with parts.view_buy_price, so code must not count on it for every user.
 * lineTotal is the server's to compute, and its default of 0 does not mean the line is free. The
 * two converted columns allow for a line to end up as a case part or as a sale line.
 */
export const quoteLines = syncedTable('quote_lines', {
  since: 13,
  sync: {
    order: 37,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: { via: 'quoteId', parent: 'quotes' },
    policy: 'fieldLww',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    quoteId: uuid(),
    quoteItemId: nullable(uuid()),
    lineIndex: integer(),
    kind: code(['part', 'free'], { default: 'part' }),
    partId: nullable(uuid()),
    name: string(),
    sku: nullable(string()),
    qty: integer({ default: 1 }),
    unitPrice: money(),
    unitCost: shownTo(['parts.view_buy_price'], money({ default: 0 }), { since: 15 }),
    priceTier: code(priceTiers, { default: 'retail' }),
    priceOverridden: boolean({ default: false }),
    discountAmount: money({ default: 0 }),
    taxRateBp: integer({ default: 0 }),
    lineTotal: money({ default: 0, policy: 'serverComputed' }),
    convertedCasePartId: nullable(uuid()),
    convertedSaleLineId: nullable(uuid()),
  },
  indexes: [['quoteId'], ['quoteItemId']],
});
