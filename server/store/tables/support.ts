import { ticketCategories, ticketStatuses } from '#core/codes/support.ts';
import { code, integer, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

/** What shops wrote to support. */
export const supportTickets = localTable('server_support_tickets', {
  order: 122,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    /** The ticket's number, counted separately for each shop. */
    number: integer(),
    subject: string(),
    category: code(ticketCategories),
    status: code(ticketStatuses),
    /** When the last message was written. */
    writtenAt: timestamp(),
  },
});

export const supportMessages = localTable('server_support_messages', {
  order: 123,
  key: ['id'],
  columns: {
    id: uuid(),
    ticketId: uuid(),
    /** Null for messages from support. */
    userId: nullable(uuid()),
    body: string(),
    /** `[{ id, name }]` */
    attachments: json({ default: '[]' }),
    /** When a member of the shop first saw this answer. */
    readAt: nullable(timestamp()),
  },
});
