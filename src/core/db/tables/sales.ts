/*
 * Declares the synced sales of a shop. The customer's name and phone can be held on the row
 * itself, so a sale needs no customer record, and the articles sold are in sale_lines.
 */
import { priceTiers, saleStatuses } from '#core/codes/sales.ts';
import { code, currency, integer, money, nullable, shownTo, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * costTotal and margin are the server's to compute and are shown with parts.view_buy_price, as
 * either could give away what the parts cost. number is immutable, so it must be right at
 * creation. A sale starts as completed and has no delete operation; voidedAt, voidedBy and
 * voidReason record a cancellation instead.
 */
export const sales = syncedTable('sales', {
  since: 11,
  sync: {
    order: 26,
    operations: ['create', 'update'],
    offline: ['create', 'update'],
    scope: 'own',
    policy: 'fieldLww',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    number: string({ policy: 'immutable' }),
    numberSeq: nullable(integer()),
    customerId: nullable(uuid()),
    customerName: nullable(string()),
    customerPhone: nullable(string()),
    priceTier: code(priceTiers, { default: 'retail' }),
    subtotal: money({ default: 0 }),
    discountAmount: money({ default: 0 }),
    discountPercentBp: nullable(integer()),
    total: money({ default: 0 }),
    costTotal: shownTo(['parts.view_buy_price'], money({ default: 0, policy: 'serverComputed' }), {
      since: 15,
    }),
    margin: shownTo(['parts.view_buy_price'], money({ default: 0, policy: 'serverComputed' }), { since: 15 }),
    currency: currency(),
    status: code(saleStatuses, { default: 'completed', policy: 'stateMachine' }),
    soldBy: nullable(uuid()),
    soldAt: timestamp(),
    cashSessionId: nullable(uuid()),
    voidedAt: nullable(timestamp()),
    voidedBy: nullable(uuid()),
    voidReason: nullable(string()),
    note: nullable(string()),
    quoteId: nullable(uuid({ since: 13 })),
  },
  indexes: [['soldAt'], ['customerId'], ['number'], ['cashSessionId']],
});
