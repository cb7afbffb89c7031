/*
 * Builds the addresses of the part screens; those with an id go through `url`.
 */
import { url } from '#core/api/url.ts';

export const partsPath = '/parts';
export const partPath = (id: string) => url`/parts/${id}`;
export const editPartPath = (id: string) => url`/parts/${id}/edit`;
export const newPartPath = '/parts/new';
export const stockCountPath = '/parts/count';
