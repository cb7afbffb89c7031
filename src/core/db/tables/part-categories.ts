/*
 * Declares the shop's part categories, which can be nested.
 */
import { integer, nullable, string, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * A null parentId leaves a category at the top level. presetKey has its own since of 11, while the
 * table sets none.
 */
export const partCategories = syncedTable('part_categories', {
  sync: {
    order: 8,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
  },
  columns: {
    name: string(),
    parentId: nullable(uuid()),
    skuPrefix: nullable(string()),
    sortOrder: integer({ default: 0 }),
    presetKey: nullable(string({ since: 11 })),
  },
});
