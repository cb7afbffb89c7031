import { boolean, integer, json, nullable, real, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

/** The rights of the members of a shop, by role. */
export const roles = localTable('server_roles', {
  order: 102,
  key: ['id'],
  columns: {
    id: integer({ constraint: 'PRIMARY KEY AUTOINCREMENT' }),
    tenantId: uuid(),
    name: string(),
    label: json({ default: '{}' }),
    isSystem: boolean({ default: false }),
    isOwner: boolean({ default: false }),
    maxDiscountPercent: nullable(real()),
    statusTargets: nullable(json()),
    permissions: json({ default: '[]' }),
  },
});

/** The secrets with which a member signs in. Somebody who works in two shops has one row for each. */
export const credentials = localTable('server_credentials', {
  order: 103,
  key: ['userId'],
  columns: {
    userId: uuid(),
    tenantId: uuid(),
    roleId: integer(),
    /** The branches they work in. An empty list means all. */
    branchIds: json({ default: '[]' }),
    passwordHash: nullable(string()),
    passwordChangeRequired: boolean({ default: false }),
    pinHash: nullable(string()),
    /** How many wrong PINs were typed in a row. */
    pinFailures: integer({ default: 0 }),
    pinLockedUntil: nullable(timestamp()),
    twoFactorSecret: nullable(string()),
    /** The half-minute of the last accepted code. Codes up to that time are refused, so that none works twice. */
    twoFactorStep: integer({ default: 0 }),
    /** The hashes of unused recovery codes. */
    recoveryCodes: json({ default: '[]' }),
  },
});

/** Signed-in devices. Only hashes of their tokens are stored. */
export const sessions = localTable('server_sessions', {
  order: 104,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    accessHash: string(),
    accessExpiresAt: timestamp(),
    refreshHash: string(),
    refreshExpiresAt: timestamp(),
    /**
     * The previous refresh token. It works until the new ones are used, because the answer that brought them may have
     * been lost.
     */
    formerRefreshHash: nullable(string()),
    createdAt: timestamp(),
  },
});

/** Everybody who has ever signed in on a device. Their offline changes may be sent later by another member. */
export const deviceMembers = localTable('server_device_members', {
  order: 116,
  key: ['deviceId', 'userId'],
  columns: {
    deviceId: uuid(),
    userId: uuid(),
    /** What they may do on this device, including rights that were taken away recently. See `heldRights`. */
    rights: json({ default: '{}' }),
  },
});

/** The secret with which each device proves its id. */
export const deviceKeys = localTable('server_device_keys', {
  order: 126,
  key: ['deviceId'],
  columns: { deviceId: uuid(), keyHash: string() },
});

/**
 * When a device last synced. It is not in the device's own row, because every sync would then change a row that all
 * devices share.
 */
export const deviceVisits = localTable('server_device_visits', {
  order: 105,
  key: ['deviceId'],
  columns: {
    deviceId: uuid(),
    syncedAt: timestamp(),
  },
});

/**
 * Proofs that the next step of a sign-in or a link needs, such as a confirmed phone number. The app calls them tickets.
 */
export const proofTokens = localTable('server_tickets', {
  order: 106,
  key: ['hash'],
  columns: {
    hash: string(),
    /** Whom or what the proof is for: a phone number, members, or a quote. */
    subjects: json(),
    expiresAt: timestamp(),
  },
});

/** The latest code that was sent to a phone number for each purpose. */
export const oneTimeCodes = localTable('server_one_time_codes', {
  order: 107,
  key: ['phone', 'purpose'],
  columns: {
    phone: string(),
    purpose: string(),
    codeHash: string(),
    failures: integer({ default: 0 }),
    sentAt: timestamp(),
    expiresAt: timestamp(),
  },
});
