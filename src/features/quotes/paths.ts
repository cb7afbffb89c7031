/*
 * Holds the paths under `/quotes`; the `url` tag fills in ids.
 */
import { url } from '#core/api/url.ts';

export const quotesPath = '/quotes';
export const newQuotePath = '/quotes/new';
export const quotePath = (id: string) => url`/quotes/${id}`;
export const editQuotePath = (id: string) => url`/quotes/${id}/edit`;
