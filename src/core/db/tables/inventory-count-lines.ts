/*
 * Declares the lines of an inventory count, which reach their scope through the parent count.
 */
import { integer, nullable, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * A device supplies countedQty, while expectedQty and difference are the server's to compute. The
 * order of 34 comes right after the 33 of inventory_counts, the parent.
 */
export const inventoryCountLines = syncedTable('inventory_count_lines', {
  since: 9,
  sync: {
    order: 34,
    operations: ['create', 'update'],
    offline: ['create', 'update'],
    scope: { via: 'inventoryCountId', parent: 'inventory_counts' },
    policy: 'fieldLww',
    readPermissions: ['stock.adjust'],
  },
  columns: {
    inventoryCountId: uuid(),
    partId: uuid(),
    expectedQty: integer({ policy: 'serverComputed' }),
    countedQty: integer(),
    difference: integer({ policy: 'serverComputed' }),
    countedBy: nullable(uuid()),
    countedAt: timestamp(),
  },
  indexes: [['inventoryCountId'], ['partId']],
});
