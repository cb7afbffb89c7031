/*
 * Declares the synced inventory counts from start to completion or cancellation, with the counted
 * quantities kept in inventory_count_lines.
 */
import { boolean, code, json, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * The column scope is JSON data of the count and separate from sync.scope, which governs syncing.
 * A count starts as in_progress and cannot be deleted, only moved on to another status.
 */
export const inventoryCounts = syncedTable('inventory_counts', {
  since: 9,
  sync: {
    order: 33,
    operations: ['create', 'update'],
    offline: ['create', 'update'],
    scope: 'own',
    policy: 'stateMachine',
    readPermissions: ['stock.adjust'],
  },
  columns: {
    scope: json({ default: '{"all":true}' }),
    status: code(['in_progress', 'completed', 'cancelled'], {
      default: 'in_progress',
      policy: 'stateMachine',
    }),
    zeroUncounted: boolean({ default: false }),
    startedBy: nullable(uuid()),
    startedAt: timestamp(),
    completedBy: nullable(uuid()),
    completedAt: nullable(timestamp()),
    note: nullable(string()),
  },
  indexes: [['status']],
});
