/*
 * Declares the server's record of a shop's devices, including their last contact, sync progress
 * and revocation. Devices cannot change these rows through sync, since both operation lists are
 * empty.
 */
import { boolean, code, integer, json, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * userId may be null, so a device need not belong to one user. lastPullCursor may be null too,
 * which is not the same as a cursor of 0. By contrast, pendingOpsReported, settings and
 * wipeRequested have defaults and need no null check.
 */
export const devices = syncedTable('devices', {
  sync: {
    order: 3,
    operations: [],
    offline: [],
    scope: 'tenant',
    policy: 'serverOwned',
  },
  columns: {
    userId: nullable(uuid()),
    name: string(),
    platform: code(['android', 'windows', 'web']),
    deviceCode: string(),
    model: nullable(string()),
    osVersion: nullable(string()),
    appVersion: nullable(string()),
    pushProvider: nullable(string()),
    branchScope: nullable(json()),
    allowedUserIds: nullable(json()),
    isSharedCounter: boolean({ default: false }),
    refreshExpiresAt: nullable(timestamp()),
    lastSeenAt: nullable(timestamp()),
    lastSyncAt: nullable(timestamp()),
    lastPullCursor: nullable(integer()),
    pendingOpsReported: integer({ default: 0 }),
    settings: json({ default: '{}' }),
    revokedAt: nullable(timestamp()),
    revokedBy: nullable(uuid()),
    revokeReason: nullable(string()),
    wipeRequested: boolean({ default: false }),
  },
});
