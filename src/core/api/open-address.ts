import { soon } from './answer-parts.ts';
import type { ApiClient } from './api-client.ts';
import { ApiError } from './api-error.ts';
import { normaliseBaseUrl } from './url.ts';

export type OpenAddress = (address: string) => Promise<Response>;

/** Opens files at addresses that the server gives. These may be on other servers, which are not told who asks. */
export function addressOpener(client: ApiClient, baseUrl: string, transport = fetch): OpenAddress {
  const server = normaliseBaseUrl(baseUrl);
  return async (address) => {
    // A path belongs to the shop's server, whose own address may contain a path as well.
    const { href } = new URL(address.startsWith('/') ? server + address : address, `${server}/`);
    if (href.startsWith(`${server}/`)) return client.send({ path: href.slice(server.length) });
    // The browser must not keep an unencrypted copy of what the app stores encrypted.
    const alone = { credentials: 'omit', referrerPolicy: 'no-referrer', cache: 'no-store' } as const;
    const answer = await soon(transport(href, alone));
    if (!answer.ok) throw new ApiError('server', 'file_unavailable', { status: answer.status });
    return answer;
  };
}
