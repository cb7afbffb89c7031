import { exportStatuses } from '#core/codes/exports.ts';
import { weekdays } from '#core/codes/weekdays.ts';
import { boolean, code, integer, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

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

/**
 * When the server heard of a payment or of the end of a visit. Devices can tell of both days later, and the accountant may
 * have the file of that day already, so they stand in the file of the day when the server heard.
 */
export const bookings = localTable('server_bookings', {
  order: 128,
  key: ['rowId'],
  columns: { rowId: uuid(), tenantId: uuid(), bookedAt: timestamp() },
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
