/*
 * Declares the secrets of case items, held as ciphertext and readable with cases.view_secrets.
 */
import { secretTypes } from '#core/codes/devices.ts';
import { code, integer, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * With offline empty, no write to this table can wait for a connection. pending_item_secrets is
 * the local table that holds such values with a count of attempts.
 */
export const itemSecrets = syncedTable('item_secrets', {
  sync: {
    order: 17,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: { via: 'caseItemId', parent: 'case_items' },
    policy: 'fieldLww',
    readPermissions: ['cases.view_secrets'],
  },
  columns: {
    caseItemId: uuid(),
    secretType: code(secretTypes),
    ciphertext: string(),
    keyVersion: integer({ default: 1 }),
    lastViewedAt: nullable(timestamp()),
    purgeAfter: nullable(timestamp()),
  },
  indexes: [['caseItemId']],
});
