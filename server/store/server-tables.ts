import { exportStatuses } from '#core/codes/exports.ts';
import { duplicateStrategies, importEncodings, importStatuses, importTypes } from '#core/codes/imports.ts';
import { staffEvents } from '#core/codes/staff-events.ts';
import { ticketCategories, ticketStatuses } from '#core/codes/support.ts';
import { weekdays } from '#core/codes/weekdays.ts';
import { boolean, code, integer, json, nullable, real, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable, type Table } from '#core/db/table.ts';

// Tables that only the server has, besides those that it shares with the devices.

/**
 * The version of each shop. It rises with every change, and the changed row gets the new number. Devices ask for rows
 * with a higher version than their own.
 */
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
    address: nullable(string()),
    /** The registration numbers at the top of its documents: `[{ label, value }]`. */
    legal: json({ default: '[]' }),
    /** The completed steps of the set-up: `completed` or `skipped` by step. */
    setupSteps: json({ default: '{}' }),
    setupCompletedAt: nullable(timestamp()),
    /** When the owner deleted the shop. After that only owners can sign in, to download its data. */
    closedAt: nullable(timestamp()),
  },
});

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

/** The ranges of document numbers that are reserved for each device. */
export const referenceRanges = localTable('server_reference_ranges', {
  order: 108,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    deviceId: uuid(),
    sequence: string(),
    rangeStart: integer(),
    rangeEnd: integer(),
    /** The last number that the device has used, as it reports. */
    usedUpTo: nullable(integer()),
    reservedAt: timestamp(),
  },
});

/** Answers to earlier requests, so that a repeated request gets the first answer. */
export const answers = localTable('server_answers', {
  order: 109,
  key: ['keyHash'],
  columns: {
    keyHash: string(),
    requestHash: string(),
    status: integer(),
    /** Encrypted with the key of the request, because it may contain tokens. */
    body: string(),
    createdAt: timestamp(),
  },
});

/** Every operation that devices have sent, with its result, so that a repeated one is not carried out again. */
export const operations = localTable('server_operations', {
  order: 110,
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

/**
 * When a device last changed each column. If two devices changed it without knowing of each other, the later change
 * counts.
 */
export const columnTimes = localTable('server_column_times', {
  order: 111,
  key: ['rowId', 'columnName'],
  columns: {
    rowId: uuid(),
    columnName: string(),
    /** In the server's time. */
    changedAt: timestamp(),
    /** The row's version after the change. */
    version: integer({ default: 0 }),
    deviceId: nullable(uuid()),
  },
});

/** Files made from a shop's data, kept until the member downloads them. */
export const keptExports = localTable('server_kept_exports', {
  order: 112,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    type: string(),
    /** The exported list. */
    resource: nullable(string()),
    format: string(),
    status: code(exportStatuses, { default: 'completed' }),
    /** 0 until the file is finished. */
    fileSize: integer(),
    /** The file was deleted after its time, but is still listed. */
    isDeleted: boolean({ default: false }),
    createdAt: timestamp(),
  },
});

/** Notifications for members. Dismissed ones stay, so that nobody is told about the same thing twice. */
export const notifications = localTable('server_notifications', {
  order: 113,
  key: ['userId', 'event', 'subject'],
  columns: {
    id: uuid(),
    userId: uuid(),
    event: code(staffEvents),
    /** Identifies the event, so that it is only reported once. */
    subject: string(),
    title: string(),
    body: string(),
    /** The page that the notification opens, in the form that the app reads. */
    link: json({ default: '{}' }),
    createdAt: timestamp(),
    readAt: nullable(timestamp()),
    dismissedAt: nullable(timestamp()),
  },
});

/** The kinds of notifications that a member turned on or off. Without a row, the default applies. */
export const notificationChoices = localTable('server_notification_choices', {
  order: 114,
  key: ['userId', 'event', 'channel'],
  columns: { userId: uuid(), event: string(), channel: string(), isOn: boolean() },
});

/** Devices that want push notifications. This server sends none. */
export const pushTokens = localTable('server_push_tokens', {
  order: 115,
  key: ['deviceId'],
  columns: { deviceId: uuid(), userId: uuid(), token: string() },
});

/** The printed documents of repairs, for their histories. */
export const prints = localTable('server_prints', {
  order: 116,
  key: ['id'],
  columns: {
    id: uuid(),
    caseId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    document: string(),
    printedAt: timestamp(),
  },
});

/** The shop's journal of who looked at protected data. */
export const auditEvents = localTable('server_audit_events', {
  order: 117,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    action: string(),
    subjectType: string(),
    subjectId: uuid(),
    occurredAt: timestamp(),
  },
});

/** The weekly backup of each shop. */
export const backupSchedules = localTable('server_backup_schedules', {
  order: 118,
  key: ['tenantId'],
  columns: {
    tenantId: uuid(),
    isWeekly: boolean({ default: false }),
    weekday: code(weekdays),
    /** Gets an e-mail when the backup is ready. */
    email: nullable(string()),
    /** Backups that were due before this time are done, or were not wanted yet. */
    doneUntil: timestamp(),
  },
});

/** Imports and their progress. The contents of the files are stored beside the shop's photos. */
export const imports = localTable('server_imports', {
  order: 119,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    /** The branch that gets the imported repairs and stock. */
    branchId: nullable(uuid()),
    type: code(importTypes),
    status: code(importStatuses),
    encoding: nullable(code(importEncodings)),
    fileName: string(),
    fileHash: string(),
    /** When the same file was imported before, if it was. */
    sameFileAt: nullable(timestamp()),
    /** `[{ name, samples }]` */
    headers: json(),
    /** The chosen field for each column, by the column's name. */
    mapping: json(),
    strategy: code(duplicateStrategies),
    updateQuantities: boolean({ default: false }),
    totals: json({ default: '{}' }),
    /** The first rows, with the result of the check. */
    preview: json({ default: '[]' }),
    createdAt: timestamp(),
    finishedAt: nullable(timestamp()),
    /** Set while the import is being undone, and after that. */
    undoneAt: nullable(timestamp()),
  },
});

/** The refused rows of a file, by row number. */
export const importRefusals = localTable('server_import_refusals', {
  order: 120,
  key: ['importId', 'line'],
  columns: { importId: uuid(), line: integer(), errors: json() },
});

/** Everything an import wrote, kept for as long as it can be undone. */
export const importChanges = localTable('server_import_changes', {
  order: 121,
  key: ['importId', 'recordId', 'rowId'],
  columns: {
    importId: uuid(),
    /** The record that the row belongs to, for example the repair of a device. A record is undone as a whole. */
    recordId: uuid(),
    rowId: uuid(),
    tableName: string(),
    /** The replaced values. Null if the import created the row. */
    before: nullable(json()),
    /** Shows whether somebody has changed the row since. */
    rowHash: string(),
    /** The row's version after the import. */
    version: integer(),
    /** The row was removed by undoing the import. It is restored if a device had already used it. */
    isUndone: boolean({ default: false }),
  },
});

/** What shops wrote to support. */
export const supportTickets = localTable('server_support_tickets', {
  order: 122,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    /** The ticket's number, counted separately for each shop. */
    number: integer(),
    subject: string(),
    category: code(ticketCategories),
    status: code(ticketStatuses),
    /** When the last message was written. */
    writtenAt: timestamp(),
  },
});

export const supportMessages = localTable('server_support_messages', {
  order: 123,
  key: ['id'],
  columns: {
    id: uuid(),
    ticketId: uuid(),
    /** Null for messages from support. */
    userId: nullable(uuid()),
    body: string(),
    /** `[{ id, name }]` */
    attachments: json({ default: '[]' }),
    /** When a member of the shop first saw this answer. */
    readAt: nullable(timestamp()),
  },
});

/** First uploads: the data of a shop that had worked on one device alone. */
export const uploads = localTable('server_uploads', {
  order: 124,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    startedAt: timestamp(),
    /** How many rows of each table were taken over. Null until the upload is complete. */
    report: nullable(json()),
  },
});

/** The rows of an unfinished upload. They are taken over together at the end. */
export const uploadedRows = localTable('server_uploaded_rows', {
  order: 125,
  key: ['uploadId', 'tableName', 'rowId'],
  columns: { uploadId: uuid(), tableName: string(), rowId: uuid(), row: json() },
});

export const serverTables: readonly Table[] = [
  shops,
  shopVersions,
  roles,
  credentials,
  sessions,
  deviceMembers,
  deviceKeys,
  deviceVisits,
  proofTokens,
  oneTimeCodes,
  referenceRanges,
  answers,
  operations,
  columnTimes,
  keptExports,
  notifications,
  notificationChoices,
  pushTokens,
  prints,
  auditEvents,
  backupSchedules,
  imports,
  importRefusals,
  importChanges,
  supportTickets,
  supportMessages,
  uploads,
  uploadedRows,
];
