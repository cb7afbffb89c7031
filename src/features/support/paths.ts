/*
 * Builds the paths of the support pages, one of them from a ticket's id.
 */
import { url } from '#core/api/url.ts';

export const supportPath = '/support';
export const newTicketPath = '/support/new';
export const ticketPath = (id: string) => url`/support/${id}`;
