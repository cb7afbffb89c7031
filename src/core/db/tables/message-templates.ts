/*
 * Declares the shop's message texts, described by event, locale and channel.
 */
import { contactChannels, messageEvents } from '#core/codes/contacts.ts';
import { boolean, code, string } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * isDefault starts as true, so a template that is not a default one must say so when it is
 * created.
 */
export const messageTemplates = syncedTable('message_templates', {
  sync: {
    order: 11,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
  },
  columns: {
    event: code(messageEvents),
    locale: string(),
    channel: code(contactChannels),
    body: string(),
    isDefault: boolean({ default: true }),
  },
});
