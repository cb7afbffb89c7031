/*
 * Declares the device-local store for item secrets that still have to reach the server.
 */
import { secretTypes } from '#core/codes/devices.ts';
import { code, integer, nullable, secret, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * caseItemId alone is the key, so a case item has at most one waiting secret, whatever its
 * secretType.
 */
export const pendingItemSecrets = localTable('pending_item_secrets', {
  since: 12,
  order: 45,
  key: ['caseItemId'],
  columns: {
    caseItemId: uuid(),
    tenantId: uuid(),
    caseId: uuid(),
    secretType: code(secretTypes),
    secretValue: secret(),
    attempts: integer({ default: 0 }),
    lastError: nullable(string()),
    createdAt: timestamp(),
  },
});
