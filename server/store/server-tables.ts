import { boolean, integer, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable, type Table } from '#core/db/table.ts';

// What only the server knows, beside the tables that it shares with the devices.

/** How many changes a shop has seen. Each changed row carries its number, and devices ask for what came after. */
export const shopVersions = localTable('server_shop_versions', {
  order: 101,
  key: ['tenantId'],
  columns: { tenantId: uuid(), version: integer({ default: 0 }) },
});

export const shops = localTable('server_shops', {
  order: 100,
  key: ['id'],
  columns: {
    id: uuid(),
    name: string(),
    slug: string(),
    currency: string({ default: 'DZD' }),
    locale: string({ default: 'fr' }),
    timezone: string({ default: 'Africa/Algiers' }),
  },
});

/** How a member proves who they are. A person who works in two shops is a member of each. */
export const credentials = localTable('server_credentials', {
  order: 102,
  key: ['userId'],
  columns: {
    userId: uuid(),
    tenantId: uuid(),
    passwordHash: nullable(string()),
    pinHash: nullable(string()),
    pinFailures: integer({ default: 0 }),
    pinLockedUntil: nullable(timestamp()),
    twoFactorSecret: nullable(string()),
    recoveryCodes: json({ default: '[]' }),
    passwordChangeRequired: boolean({ default: false }),
    roles: json({ default: '[]' }),
    permissions: json({ default: '[]' }),
    branchIds: json({ default: '[]' }),
  },
});

/** A device that is signed in. Tokens are kept as hashes only. */
export const sessions = localTable('server_sessions', {
  order: 103,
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
    /** The refresh token before this one, for an answer that was lost on its way. */
    formerRefreshHash: nullable(string()),
    createdAt: timestamp(),
  },
});

/** Answers already given, by the key of their request: a repeated write gets the first answer. */
export const answers = localTable('server_answers', {
  order: 104,
  key: ['key'],
  columns: { key: string(), status: integer(), body: string(), createdAt: timestamp() },
});

/** Every operation that a device ever sent, with what became of it: one that comes again is not done again. */
export const operations = localTable('server_operations', {
  order: 105,
  key: ['opId'],
  columns: {
    opId: uuid(),
    tenantId: uuid(),
    deviceId: uuid(),
    status: string(),
    operation: json(),
    result: json(),
    receivedAt: timestamp(),
  },
});

/** When a column was last changed, by the devices' common clock: of two changes the later one stays. */
export const columnTimes = localTable('server_column_times', {
  order: 106,
  key: ['rowId', 'columnName'],
  columns: { rowId: uuid(), columnName: string(), changedAt: timestamp() },
});

export const serverTables: readonly Table[] = [
  shops,
  shopVersions,
  credentials,
  sessions,
  answers,
  operations,
  columnTimes,
];
