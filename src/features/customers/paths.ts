import { url } from '#core/api/url.ts';

export const customerPath = (id: string) => url`/customers/${id}`;
