/*
 * Declares the shop's price list for repairs, which can be narrowed by device category, brand and
 * model.
 */
import { boolean, integer, json, money, nullable, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Category, brand and model may each be null, so a lookup must allow for entries that leave them
 * open. price has no default and must be given.
 */
export const laborPriceList = syncedTable('labor_price_list', {
  sync: {
    order: 7,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
    branchless: true,
  },
  columns: {
    deviceCategoryId: nullable(uuid()),
    brand: nullable(string()),
    model: nullable(string()),
    repairLabel: string(),
    price: money(),
    suggestedPartIds: json({ default: '[]' }),
    durationMinutes: nullable(integer()),
    isActive: boolean({ default: true }),
  },
  indexes: [['deviceCategoryId']],
});
