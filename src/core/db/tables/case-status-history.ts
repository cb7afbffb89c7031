/*
 * Declares the log of status changes on a case, which devices have no operation to write.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import { boolean, code, json, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * fromStatus may be null and draws on caseStatuses.all, whereas toStatus takes caseStatuses
 * itself. The index leads with caseId, so the changes of one case can be read in order of
 * occurredAt.
 */
export const caseStatusHistory = syncedTable('case_status_history', {
  sync: {
    order: 22,
    operations: [],
    offline: [],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'serverOwned',
  },
  columns: {
    caseId: uuid(),
    caseCycleId: uuid(),
    fromStatus: nullable(code(caseStatuses.all)),
    toStatus: code(caseStatuses),
    subStatusKey: nullable(string()),
    note: nullable(string()),
    context: nullable(json()),
    caseContactId: nullable(uuid()),
    userId: nullable(uuid()),
    deviceId: nullable(uuid()),
    offline: boolean({ default: false }),
    occurredAt: timestamp(),
    syncOpId: nullable(uuid()),
  },
  indexes: [['caseId', 'occurredAt']],
});
