/*
 * Declares the devices on a quote, each with its problem, proposed repair and labour price. Rows
 * of quote_lines can attach to one through quoteItemId.
 */
import { integer, money, nullable, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * subtotal is the server's to compute, so a device must not treat its own figure as final.
 * convertedCaseItemId may be null, as an item need not have become a case item.
 */
export const quoteItems = syncedTable('quote_items', {
  since: 13,
  sync: {
    order: 36,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: { via: 'quoteId', parent: 'quotes' },
    policy: 'fieldLww',
  },
  columns: {
    quoteId: uuid(),
    itemIndex: integer(),
    deviceCategoryId: uuid(),
    brand: nullable(string()),
    model: nullable(string()),
    reportedProblem: string(),
    proposedRepair: nullable(string()),
    laborPrice: money({ default: 0 }),
    taxRateBp: integer({ default: 0 }),
    discountAmount: money({ default: 0 }),
    discountPercentBp: nullable(integer()),
    discountReason: nullable(string()),
    subtotal: money({ default: 0, policy: 'serverComputed' }),
    convertedCaseItemId: nullable(uuid()),
  },
  indexes: [['quoteId']],
});
