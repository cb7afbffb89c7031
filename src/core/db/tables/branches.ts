/*
 * Declares the shop's branches as a synced table that devices only read.
 */
import { boolean, nullable, string } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * Locally the table still has the nullable `branchId` from `syncColumns`.
 */
export const branches = syncedTable('branches', {
  sync: {
    order: 1,
    operations: [],
    offline: [],
    scope: 'tenant',
    policy: 'serverOwned',
    branchless: true,
  },
  columns: {
    name: string(),
    code: nullable(string()),
    phone: nullable(string()),
    address: nullable(string()),
    wilaya: nullable(string()),
    city: nullable(string()),
    isDefault: boolean({ default: false }),
    isActive: boolean({ default: true }),
  },
});
