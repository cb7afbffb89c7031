/*
 * Declares the device-local queue of attachments to upload.
 */
import { integer, nullable, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * The key allows one entry per attachment. The index sorts by priority, then nextAttemptAt, and
 * SQLite puts nulls first in ascending order, so entries without a set time come before postponed
 * ones of the same priority.
 */
export const uploadQueue = localTable('upload_queue', {
  since: 6,
  order: 41,
  key: ['attachmentId'],
  columns: {
    attachmentId: uuid(),
    attachableType: string(),
    attachableId: uuid(),
    kind: string(),
    caption: nullable(string()),
    mime: string(),
    sizeBytes: integer(),
    priority: integer({ default: 1 }),
    attempts: integer({ default: 0 }),
    lastError: nullable(string()),
    nextAttemptAt: nullable(timestamp()),
    createdAt: timestamp(),
  },
  indexes: [{ columns: ['priority', 'nextAttemptAt'], name: 'upload_queue_due_idx' }],
});
