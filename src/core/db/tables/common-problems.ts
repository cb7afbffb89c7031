/*
 * Declares the shop-wide list of problem labels, optionally tied to a device category.
 */
import { boolean, integer, json, nullable, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Edits need a connection, as offline is empty. usageCount is the server's to compute, while the
 * other fields follow fieldLww.
 */
export const commonProblems = syncedTable('common_problems', {
  sync: {
    order: 6,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
    branchless: true,
  },
  columns: {
    deviceCategoryId: nullable(uuid()),
    label: string(),
    labelI18n: nullable(json()),
    usageCount: integer({ default: 0, policy: 'serverComputed' }),
    sortOrder: integer({ default: 0 }),
    isActive: boolean({ default: true }),
  },
  indexes: [['deviceCategoryId']],
});
