import { exportStatuses } from '#core/codes/exports.ts';
import { duplicateStrategies, importEncodings, importStatuses, importTypes } from '#core/codes/imports.ts';
import { staffEvents } from '#core/codes/staff-events.ts';
import { ticketCategories, ticketStatuses } from '#core/codes/support.ts';
import { weekdays } from '#core/codes/weekdays.ts';
import { boolean, code, integer, json, nullable, real, string, timestamp, uuid } from '#core/db/column.ts';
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
    address: nullable(string()),
    /** The lines of its registration, for the head of its documents: `[{ label, value }]`. */
    legal: json({ default: '[]' }),
    /** What its owner has done of the set-up, by step: `completed` or `skipped`. */
    setupSteps: json({ default: '{}' }),
    setupCompletedAt: nullable(timestamp()),
    /** When the owner had it deleted. Only they can sign in from then on, to take their data away. */
    closedAt: nullable(timestamp()),
  },
});

/** What the members of a shop may do, by their role. */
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

/** How a member proves who they are. A person who works in two shops is a member of each. */
export const credentials = localTable('server_credentials', {
  order: 103,
  key: ['userId'],
  columns: {
    userId: uuid(),
    tenantId: uuid(),
    roleId: integer(),
    /** The branches they work in; none means all. */
    branchIds: json({ default: '[]' }),
    passwordHash: nullable(string()),
    passwordChangeRequired: boolean({ default: false }),
    pinHash: nullable(string()),
    /** Wrong PINs in a row. */
    pinFailures: integer({ default: 0 }),
    pinLockedUntil: nullable(timestamp()),
    twoFactorSecret: nullable(string()),
    /** The half-minute of the last accepted code, which no other code may come from. */
    twoFactorStep: integer({ default: 0 }),
    /** Hashes of those not used yet. */
    recoveryCodes: json({ default: '[]' }),
  },
});

/** A device that is signed in. Tokens are kept as hashes only. */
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
    /** The refresh token before this one, until the new tokens are used: they may have been lost on their way. */
    formerRefreshHash: nullable(string()),
    createdAt: timestamp(),
  },
});

/** Who ever signed in on a device: what they did there without the server can arrive when somebody else has it. */
export const deviceMembers = localTable('server_device_members', {
  order: 116,
  key: ['deviceId', 'userId'],
  columns: {
    deviceId: uuid(),
    userId: uuid(),
    /** What they could do there. See `heldRights`. */
    rights: json({ default: '{}' }),
  },
});

/** What each device shows when somebody signs in on it: its id alone is no secret. */
export const deviceKeys = localTable('server_device_keys', {
  order: 126,
  key: ['deviceId'],
  columns: { deviceId: uuid(), keyHash: string() },
});

/** When a device last synced. Not in its own row, or each device's pull would be news to all the others. */
export const deviceVisits = localTable('server_device_visits', {
  order: 105,
  key: ['deviceId'],
  columns: {
    deviceId: uuid(),
    syncedAt: timestamp(),
  },
});

/** A proof that the next step of a sign-in builds on: a checked phone number, a choice of shops, a first factor. */
export const proofTokens = localTable('server_tickets', {
  order: 106,
  key: ['hash'],
  columns: {
    hash: string(),
    /** The phone number that it proves, the members it can sign in, or the quote that it answers. */
    subjects: json(),
    expiresAt: timestamp(),
  },
});

/** The last code sent to a phone number for a purpose. */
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

/** The document numbers that each device may give out. */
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
    /** The last number that the device has reported as given out. */
    usedUpTo: nullable(integer()),
    reservedAt: timestamp(),
  },
});

/** Answers already given, by the key of their request: a repeated write gets the first answer. */
export const answers = localTable('server_answers', {
  order: 109,
  key: ['keyHash'],
  columns: {
    keyHash: string(),
    requestHash: string(),
    status: integer(),
    /** Sealed with the request's own key, as it may hold tokens. */
    body: string(),
    createdAt: timestamp(),
  },
});

/** Every operation that a device ever sent, with what became of it: one that comes again is not done again. */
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

/** The last change of a column by a device: of two that did not know of each other the later one stays. */
export const columnTimes = localTable('server_column_times', {
  order: 111,
  key: ['rowId', 'columnName'],
  columns: {
    rowId: uuid(),
    columnName: string(),
    /** When it was made, by the server's clock. */
    changedAt: timestamp(),
    /** The version of the row that it made. */
    version: integer({ default: 0 }),
    deviceId: nullable(uuid()),
  },
});

/** Files made of a shop's data, which wait for the member who asked for them. */
export const keptExports = localTable('server_kept_exports', {
  order: 112,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    type: string(),
    /** The list that it holds. */
    resource: nullable(string()),
    format: string(),
    status: code(exportStatuses, { default: 'completed' }),
    /** 0 until it is there. */
    fileSize: integer(),
    /** Its time is over. Only what it was is known. */
    isDeleted: boolean({ default: false }),
    createdAt: timestamp(),
  },
});

/** What members are told. One that was dismissed stays, so that nobody is told of the same thing again. */
export const notifications = localTable('server_notifications', {
  order: 113,
  key: ['userId', 'event', 'subject'],
  columns: {
    id: uuid(),
    userId: uuid(),
    event: code(staffEvents),
    /** What happened, however often the server comes upon it. */
    subject: string(),
    title: string(),
    body: string(),
    /** What it is about, as the app reads it. */
    link: json({ default: '{}' }),
    createdAt: timestamp(),
    readAt: nullable(timestamp()),
    dismissedAt: nullable(timestamp()),
  },
});

/** What a member has chosen to be told of, where that differs from what everybody is told. */
export const notificationChoices = localTable('server_notification_choices', {
  order: 114,
  key: ['userId', 'event', 'channel'],
  columns: { userId: uuid(), event: string(), channel: string(), isOn: boolean() },
});

/** Where push messages would go: this server sends none. */
export const pushTokens = localTable('server_push_tokens', {
  order: 115,
  key: ['deviceId'],
  columns: { deviceId: uuid(), userId: uuid(), token: string() },
});

/** The documents of repairs that came out, for their histories. */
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

/** The shop's journal: who looked at what only some may see. */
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

/** When the server makes a backup by itself. */
export const backupSchedules = localTable('server_backup_schedules', {
  order: 118,
  key: ['tenantId'],
  columns: {
    tenantId: uuid(),
    isWeekly: boolean({ default: false }),
    weekday: code(weekdays),
    /** Who is told that it is there. */
    email: nullable(string()),
    /** What was due until then is made, or was not wanted yet. */
    doneUntil: timestamp(),
  },
});

/** Files that members bring along, and how far each has come. What stands in them lies beside the shops' photos. */
export const imports = localTable('server_imports', {
  order: 119,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    /** Where its repairs and its stock belong. */
    branchId: nullable(uuid()),
    type: code(importTypes),
    status: code(importStatuses),
    encoding: nullable(code(importEncodings)),
    fileName: string(),
    fileHash: string(),
    /** When the same file was imported before. */
    sameFileAt: nullable(timestamp()),
    /** `[{ name, samples }]` */
    headers: json(),
    /** The fields that the columns were matched to, by the names of the columns. */
    mapping: json(),
    strategy: code(duplicateStrategies),
    updateQuantities: boolean({ default: false }),
    totals: json({ default: '{}' }),
    /** The first rows, as the check found them. */
    preview: json({ default: '[]' }),
    createdAt: timestamp(),
    finishedAt: nullable(timestamp()),
    /** From then on it is being taken back. */
    undoneAt: nullable(timestamp()),
  },
});

/** The rows of a file that were not taken, by their lines. */
export const importRefusals = localTable('server_import_refusals', {
  order: 120,
  key: ['importId', 'line'],
  columns: { importId: uuid(), line: integer(), errors: json() },
});

/** What an import wrote, until it cannot be taken back any more. */
export const importChanges = localTable('server_import_changes', {
  order: 121,
  key: ['importId', 'recordId', 'rowId'],
  columns: {
    importId: uuid(),
    /** What the row belongs to: a repair comes and goes with its devices. */
    recordId: uuid(),
    rowId: uuid(),
    tableName: string(),
    /** What was replaced; nothing where the import made the row. */
    before: nullable(json()),
    /** Tells whether somebody has changed the row since. */
    rowHash: string(),
    /** The version of the row that the import made. */
    version: integer(),
    /** It was taken back, and comes back where a device turns out to have used it before. */
    isUndone: boolean({ default: false }),
  },
});

/** What a shop writes to support about. */
export const supportTickets = localTable('server_support_tickets', {
  order: 122,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    /** What people call it, counted in each shop. */
    number: integer(),
    subject: string(),
    category: code(ticketCategories),
    status: code(ticketStatuses),
    /** When its last message was written. */
    writtenAt: timestamp(),
  },
});

export const supportMessages = localTable('server_support_messages', {
  order: 123,
  key: ['id'],
  columns: {
    id: uuid(),
    ticketId: uuid(),
    /** Nobody of the shop where support wrote it. */
    userId: nullable(uuid()),
    body: string(),
    /** `[{ id, name }]` */
    attachments: json({ default: '[]' }),
    /** When somebody of the shop first saw an answer. */
    readAt: nullable(timestamp()),
  },
});

/** What a shop had on a device alone, on its way here. */
export const uploads = localTable('server_uploads', {
  order: 124,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    startedAt: timestamp(),
    /** How many rows of each table the shop took, once it has them. */
    report: nullable(json()),
  },
});

/** Its rows wait here, so that the shop gets all of them or none. */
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
