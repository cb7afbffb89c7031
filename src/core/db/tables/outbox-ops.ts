/*
 * Declares the device-local queue of changes for the server, with their attempts, errors and the
 * server's version of the record.
 */
import { integer, json, nullable, string, timestamp, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/**
 * With AUTOINCREMENT, SQLite does not reuse a seq even after a delete, so it keeps the order of
 * insertion. opId is unique, so an operation cannot be queued twice. The index on state and seq
 * reads one state in that order.
 */
export const outboxOps = localTable('outbox_ops', {
  since: 3,
  order: 38,
  key: ['seq'],
  columns: {
    seq: integer({ constraint: 'PRIMARY KEY AUTOINCREMENT' }),
    opId: uuid({ constraint: 'UNIQUE' }),
    entity: string(),
    entityId: uuid(),
    op: string(),
    changes: json(),
    meta: nullable(json()),
    groupId: nullable(uuid()),
    baseVersion: nullable(integer()),
    clientTs: timestamp(),
    userId: uuid(),
    state: string(),
    attempts: integer({ default: 0 }),
    errorCode: nullable(string()),
    errorDetail: nullable(string()),
    serverRecord: nullable(json()),
    serverVersion: nullable(integer()),
    dependsOn: nullable(string()),
    createdAt: timestamp(),
    updatedAt: timestamp(),
  },
  indexes: [['state', 'seq'], ['entityId']],
});
