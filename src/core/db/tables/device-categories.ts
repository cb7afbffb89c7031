/*
 * Declares the device categories of a shop, together with their default warranty days and
 * diagnosis fee.
 */
import { boolean, integer, json, money, nullable, string } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * defaultDiagnosisFee may be null, which differs from a fee of 0. The warranty is 30 days when
 * none is given.
 */
export const deviceCategories = syncedTable('device_categories', {
  sync: {
    order: 5,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
    branchless: true,
  },
  columns: {
    presetKey: nullable(string()),
    name: string(),
    nameI18n: nullable(json()),
    icon: string({ default: 'other' }),
    defaultWarrantyDays: integer({ default: 30 }),
    defaultDiagnosisFee: nullable(money()),
    sortOrder: integer({ default: 0 }),
    isActive: boolean({ default: true }),
  },
});
