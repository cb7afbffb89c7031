/*
 * Declares the synced table of free-text notes, which reach their scope through a case and are
 * internal unless marked for the customer.
 */
import { boolean, code, json, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * caseId carries the scope yet may be null, so code that reads a note must not assume a case.
 */
export const caseNotes = syncedTable('case_notes', {
  sync: {
    order: 23,
    operations: ['create', 'update', 'delete'],
    offline: ['create', 'update', 'delete'],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'fieldLww',
  },
  columns: {
    caseId: nullable(uuid()),
    caseItemId: nullable(uuid()),
    customerId: nullable(uuid()),
    body: string(),
    mentions: json({ default: '[]' }),
    visibility: code(['internal', 'customer'], { default: 'internal' }),
    isPinned: boolean({ default: false }),
    editedAt: nullable(timestamp()),
  },
  indexes: [['caseId'], ['customerId']],
});
