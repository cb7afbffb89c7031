/*
 * Declares the log of contacts with customers, to which devices may add rows even offline, but
 * whose rows they may not change or delete.
 */
import { contactChannels, contactOutcomes } from '#core/codes/contacts.ts';
import { code, json, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * A new row must name its customer, channel and outcome; `caseId` may be null, and `context` falls
 * back to "other".
 */
export const caseContacts = syncedTable('case_contacts', {
  sync: {
    order: 18,
    operations: ['create'],
    offline: ['create'],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'appendOnly',
  },
  columns: {
    caseId: nullable(uuid()),
    customerId: uuid(),
    channel: code(contactChannels),
    outcome: code(contactOutcomes),
    context: code(['quote', 'ready', 'payment', 'uncollected', 'other'], { default: 'other' }),
    phoneUsed: nullable(string()),
    note: nullable(string()),
    callbackAt: nullable(timestamp({ isChosen: true })),
    itemDecisions: nullable(json()),
    messageId: nullable(uuid()),
    userId: nullable(uuid()),
    occurredAt: timestamp(),
  },
  indexes: [['caseId'], ['customerId']],
});
