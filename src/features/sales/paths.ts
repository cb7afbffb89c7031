/*
 * Gives the paths of the counter and of its sales history.
 */
import { url } from '#core/api/url.ts';

export const counterPath = '/sales';
export const salesHistoryPath = '/sales/history';
export const salePath = (id: string) => url`/sales/history/${id}`;
