/*
 * Declares the synced record of messages to customers. The text and the address are held on the
 * row, so a later change to the template or the customer leaves them as they were.
 */
import { contactChannels, messageEvents } from '#core/codes/contacts.ts';
import { boolean, code, integer, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * customerId is required, while caseId, which carries the scope, may be null, so a message can
 * exist without a case. A message starts as queued at a cost of 0. segments has no such default
 * and needs a null check before it is added up.
 */
export const messages = syncedTable('messages', {
  sync: {
    order: 32,
    operations: ['create', 'update'],
    offline: ['create', 'update'],
    scope: { via: 'caseId', parent: 'cases' },
    policy: 'appendOnly',
  },
  columns: {
    customerId: uuid(),
    caseId: nullable(uuid()),
    paymentId: nullable(uuid()),
    messageTemplateId: nullable(uuid()),
    event: nullable(code(messageEvents)),
    channel: code(contactChannels),
    transport: code(['device_sms_intent', 'whatsapp_link', 'copy', 'gateway_sms', 'whatsapp_api', 'email']),
    locale: string(),
    toAddress: string(),
    body: string(),
    status: code(['queued', 'opened_on_device', 'sent', 'delivered', 'read', 'failed', 'cancelled'], {
      default: 'queued',
    }),
    segments: nullable(integer()),
    cost: money({ default: 0 }),
    providerRef: nullable(string()),
    error: nullable(string()),
    sentAt: nullable(timestamp()),
    offline: boolean({ default: false }),
    userId: nullable(uuid()),
  },
  indexes: [['caseId'], ['customerId']],
});
