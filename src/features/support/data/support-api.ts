import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, isRefusal } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { done, listIn } from '#core/api/own-answer.ts';
import { sendFiles } from '#core/api/send-files.ts';
import { unanswered } from '#core/api/server-needed.ts';
import { url } from '#core/api/url.ts';
import type { TicketCategory } from '#core/codes/support.ts';
import { isJsonObject } from '#core/data/json.ts';
import { family, liveBy, service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { sendingFailed } from '../texts.ts';
import { readContact, type SupportContact } from './support-contact.ts';
import { readTicket, type Ticket } from './ticket.ts';

export interface Message {
  readonly body: string;
  readonly attachments: readonly File[];
}

export interface NewTicket extends Message {
  readonly subject: string;
  readonly category: TicketCategory;
}

const path = '/api/v1/support/tickets';

/** How many of the latest tickets the server is asked for. */
export const mostTickets = 50;

/** Calls the server for tickets with support: `container.read(supportApiProvider).createTicket(id, ticket)`. */
export const supportApiProvider = service('supportApi', (ref) =>
  createSupportApi(ref.watch(apiClientProvider)),
);

// Does not wait for the sync, because the user may be writing about a problem with it.
function createSupportApi(client: ApiClient) {
  /**
   * A ticket that got no answer. People correct it and send it again: under the same id, the server says whether it has the first
   * one.
   */
  let lost: { readonly id: string; readonly subject: string } | undefined;

  /** Sending a message again with the same id does not duplicate it. */
  async function send<Answer>(
    id: string,
    to: string,
    fields: Record<string, string>,
    files: readonly File[],
    read: NonNullable<ApiRequest<Answer>['read']>,
  ) {
    const body = new FormData();
    for (const [name, value] of Object.entries(fields)) body.append(name, value.trim());
    for (const file of files) body.append('attachments[]', file, file.name);
    const message = { method: 'POST', path: to, id, body, read } as const;
    const sending = files.length > 0 ? sendFiles(client, message) : client.call(message);
    return sending.catch(unanswered(sendingFailed));
  }

  return {
    fetchContact: (): Promise<SupportContact> =>
      client.call({ path: '/api/v1/support/contact', read: readContact }),
    listTickets: (): Promise<readonly Ticket[]> =>
      client.call({ path, query: { limit: mostTickets }, read: (answer) => listIn(answer).map(readTicket) }),
    getTicket: (id: string): Promise<Ticket> =>
      client.call({ path: url`/api/v1/support/tickets/${id}`, read: readTicket }),
    async createTicket(id: string, { subject, category, body, attachments }: NewTicket): Promise<Ticket> {
      const fields = { subject, category, body, 'context[screen]': 'support' };
      const sent = lost ?? { id, subject };
      lost = sent;
      try {
        const ticket = await send(sent.id, path, fields, attachments, readTicket);
        lost = undefined;
        return ticket;
      } catch (error) {
        if (isRefusal(error)) lost = undefined;
        throw hasFirst(error) ? new MadeAfterAll(sent.subject.trim()) : error;
      }
    },
    async replyToTicket(id: string, ticketId: string, { body, attachments }: Message): Promise<void> {
      await send(id, url`/api/v1/support/tickets/${ticketId}/messages`, { body }, attachments, messageSent);
    },
    async closeTicket(ticketId: string): Promise<void> {
      const path = url`/api/v1/support/tickets/${ticketId}/close`;
      await client.call({ method: 'POST', path, read: readTicket }).catch(unanswered(sendingFailed));
    },
  };
}

/** The server knows the request's id, but with another content. */
const hasFirst = (error: unknown) => error instanceof ApiError && error.code === 'idempotency_key_reused';

/** Some servers answer with nothing, others with the whole conversation. */
const messageSent = (answer: unknown, isNamed: boolean) =>
  isJsonObject(answer) && 'id' in answer ? undefined : done(answer, isNamed);

/** Loaded each time the page opens. The other providers below do the same. */
export const supportTicketsProvider = liveBy('supportTickets', shopIdProvider, [], (ref) =>
  ref.watch(supportApiProvider).listTickets(),
);

export const supportTicketProvider = family((id: string) =>
  liveBy<string, Ticket | undefined>('supportTicket', shopIdProvider, undefined, (ref) =>
    ref.watch(supportApiProvider).getTicket(id),
  ),
);

export const supportContactProvider = liveBy<string, SupportContact | undefined>(
  'supportContact',
  shopIdProvider,
  undefined,
  (ref) => ref.watch(supportApiProvider).fetchContact(),
);
