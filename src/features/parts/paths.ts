import { url } from '#core/api/url.ts';

export const partPath = (id: string) => url`/parts/${id}`;
