import { type TicketCategory, ticketCategories, ticketStatuses } from '#core/codes/support.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { type Text, text } from '#core/l10n/text.ts';

/** A conversation between the shop and support. */
export interface Ticket {
  readonly id: string;
  readonly number: number;
  readonly subject: string;
  readonly category: TicketCategory;
  /** Can be a status that this version does not know. */
  readonly status: string;
  readonly unreadCount: number;
  /** Empty in a list of tickets. */
  readonly messages: readonly TicketMessage[];
}

export interface TicketMessage {
  readonly id: string;
  readonly isFromSupport: boolean;
  readonly author: string | undefined;
  readonly body: string;
  /** The names of the attached files. */
  readonly attachments: readonly string[];
}

export function readTicket(answer: unknown): Ticket {
  const ticket = asObject(answer);
  return {
    id: required(ticket, 'id', 'text'),
    number: Math.trunc(optional(ticket, 'number', 'number') ?? 0),
    subject: optional(ticket, 'subject', 'text') ?? '',
    category: ticketCategories.read(optional(ticket, 'category', 'text')),
    status: optional(ticket, 'status', 'text') ?? 'open',
    unreadCount: Math.trunc(optional(ticket, 'unread_count', 'number') ?? 0),
    messages: (optional(ticket, 'messages', 'list') ?? []).map(readMessage),
  };
}

function readMessage(answer: unknown): TicketMessage {
  const message = asObject(answer);
  const attachments = optional(message, 'attachments', 'list') ?? [];
  return {
    id: required(message, 'id', 'text'),
    isFromSupport: message.author_type === 'platform_admin',
    author: optional(message, 'author_name', 'text'),
    body: optional(message, 'body', 'text') ?? '',
    attachments: attachments.map((file) => optional(asObject(file), 'name', 'text') ?? ''),
  };
}

/** The name of a status. Unknown ones are shown as they are. */
export function statusName(status: string): Text {
  return ticketStatuses.has(status) ? ticketStatuses.labels[status] : text(status, status, status);
}
