/*
 * Declares the device-local list of records that gave trouble while being pulled.
 */
import { integer, nullable, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * The key allows one row per record, so a repeat has to update occurrences and lastSeenAt instead
 * of inserting again.
 */
export const pullIssues = localTable('pull_issues', {
  since: 10,
  order: 44,
  key: ['entity', 'entityId'],
  columns: {
    entity: string(),
    entityId: uuid(),
    kind: string(),
    reason: string(),
    syncVersion: nullable(integer()),
    firstSeenAt: timestamp(),
    lastSeenAt: timestamp(),
    occurrences: integer({ default: 1 }),
  },
});
