import { soon } from './answer-parts.ts';
import type { ApiClient } from './api-client.ts';
import { errorOfAnswer } from './api-error.ts';
import { normaliseBaseUrl } from './url.ts';

export type OpenAddress = (address: string) => Promise<Response>;

/**
 * Fetches files by the addresses that the server gives for them. It may keep them elsewhere: only the server itself is
 * told who asks.
 */
export function addressOpener(client: ApiClient, baseUrl: string, transport = fetch): OpenAddress {
  const server = normaliseBaseUrl(baseUrl);
  return async (address) => {
    // A path is the server's own, also where that stands below one itself.
    const { href } = new URL(address.startsWith('/') ? server + address : address, `${server}/`);
    if (href.startsWith(`${server}/`)) return client.send({ path: href.slice(server.length) });
    // The app seals what it keeps of them: the browser must not keep a copy that anybody can read.
    const alone = { credentials: 'omit', referrerPolicy: 'no-referrer', cache: 'no-store' } as const;
    const answer = await soon(transport(href, alone));
    if (!answer.ok) throw errorOfAnswer(answer.status, answer.headers, '');
    return answer;
  };
}
