/*
 * Declares a device-local record of downloaded attachments and when each was last used.
 */
import { integer, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * One attachment can have a row for each variant. The index on lastAccessAt finds the longest
 * unused ones without a full scan.
 */
export const downloadCache = localTable('download_cache', {
  since: 6,
  order: 42,
  key: ['attachmentId', 'variant'],
  columns: {
    attachmentId: uuid(),
    variant: string(),
    sizeBytes: integer(),
    lastAccessAt: timestamp(),
  },
  indexes: [{ columns: ['lastAccessAt'], name: 'download_cache_access_idx' }],
});
