import { url } from '#core/api/url.ts';

export const partsPath = '/parts';
export const partPath = (id: string) => url`/parts/${id}`;
