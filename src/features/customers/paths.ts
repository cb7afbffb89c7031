/*
 * Builds the customer paths, with the id filled in by the url tag.
 */
import { url } from '#core/api/url.ts';

export const customersPath = '/customers';
export const newCustomerPath = '/customers/new';
export const customerPath = (id: string) => url`/customers/${id}`;
export const editCustomerPath = (id: string) => url`/customers/${id}/edit`;
