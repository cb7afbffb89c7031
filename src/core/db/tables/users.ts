/*
 * Declares the staff accounts of a shop as the server keeps them, with their status, preferences
 * and revoked permissions. Devices have no operation to change them through sync.
 */
import { staffStatuses } from '#core/codes/staff.ts';
import { boolean, code, integer, json, nullable, real, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * A user starts as invited, with fr as the locale. The JSON defaults differ in shape: specialities
 * and permissionRevocations are lists, preferences is an object. credentialsVersion and
 * permissionsVersion both start at 1 but are separate counters. commissionPercent may be null,
 * which is not the same as 0 percent.
 */
export const users = syncedTable('users', {
  sync: {
    order: 2,
    operations: [],
    offline: [],
    scope: 'tenant',
    policy: 'serverOwned',
  },
  columns: {
    name: string(),
    phone: string(),
    email: nullable(string()),
    credentialsVersion: integer({ default: 1 }),
    status: code(staffStatuses, { default: 'invited' }),
    isOwner: boolean({ default: false }),
    locale: string({ default: 'fr' }),
    avatarPath: nullable(string()),
    twoFactorConfirmedAt: nullable(timestamp()),
    specialities: json({ default: '[]' }),
    permissionsVersion: integer({ default: 1 }),
    commissionPercent: nullable(real()),
    preferences: json({ default: '{}' }),
    invitedAt: nullable(timestamp()),
    invitedBy: nullable(uuid()),
    activatedAt: nullable(timestamp()),
    deactivatedAt: nullable(timestamp()),
    lastLoginAt: nullable(timestamp()),
    lastActivityAt: nullable(timestamp()),
    invitationExpiresAt: nullable(timestamp()),
    sessionsRevokedAt: nullable(timestamp()),
    permissionRevocations: json({ default: '[]' }),
    emailVerifiedAt: nullable(timestamp()),
    tourCompletedAt: nullable(timestamp({ since: 7 })),
  },
});
