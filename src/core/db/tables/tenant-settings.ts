/*
 * Declares the shop's settings, kept as JSON by section and not writable by devices.
 */
import { integer, json, string } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * schemaVersion belongs to the row, so two sections can differ in version.
 */
export const tenantSettings = syncedTable('tenant_settings', {
  sync: {
    order: 4,
    operations: [],
    offline: [],
    scope: 'tenant',
    policy: 'serverOwned',
  },
  columns: {
    section: string(),
    values: json({ default: '{}' }),
    schemaVersion: integer({ default: 1 }),
  },
  indexes: [['section']],
});
