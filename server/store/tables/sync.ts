import { integer, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

/**
 * The version of each shop. It rises with every change, and the changed row gets the new number. Devices ask for rows
 * with a higher version than their own.
 */
export const shopVersions = localTable('server_shop_versions', {
  order: 101,
  key: ['tenantId'],
  columns: { tenantId: uuid(), version: integer({ default: 0 }) },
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
    /** The device that took the first one's place: it has sent the operation too, from a backup. */
    resentBy: nullable(uuid()),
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
