/*
 * Declares the numbered visits of a repair, which devices may create only while online.
 */
import { closedStatuses, reopenReasons } from '#core/codes/cases.ts';
import { boolean, code, integer, json, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * The table and its `caseId` index count as version 2, the default, so only `bill` and the
 * `closedAt` index carry a later `since`. A row that leaves out the billing flags is no warranty
 * visit and charges both labour and parts.
 */
export const caseCycles = syncedTable('case_cycles', {
  sync: {
    order: 15,
    operations: ['create'],
    offline: [],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'createOnly',
  },
  columns: {
    caseId: uuid(),
    number: integer(),
    labelSuffix: string({ default: '' }),
    reason: nullable(code(reopenReasons)),
    reasonNote: nullable(string()),
    isWarranty: boolean({ default: false }),
    laborFree: boolean({ default: false }),
    partsCharged: boolean({ default: true }),
    technicianId: nullable(uuid()),
    openedBy: nullable(uuid()),
    openedAt: timestamp(),
    closedAt: nullable(timestamp()),
    outcome: nullable(code(closedStatuses)),
    billedTotal: money({ default: 0, policy: 'serverComputed' }),
    /** How the visit is billed: see `VisitBill`. */
    bill: nullable(json({ since: 16 })),
  },
  indexes: [['caseId'], { columns: ['closedAt'], since: 18 }],
});
