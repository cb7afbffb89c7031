import type { ApiClient } from './api-client.ts';
import type { ApiRequest } from './api-request.ts';
import { whoAmI } from './who-am-i.ts';

/** Enough for 10 MB over a weak mobile network. */
const LONGEST_MS = 300_000;

/**
 * Sends a form with files, for which somebody waits. On a slow line that takes minutes, so they learn first whether the server
 * can be reached at all.
 *
 *     await sendFiles(client, { method: 'POST', path: '/api/v1/imports', id, body, read });
 */
export async function sendFiles<Answer>(
  client: Pick<ApiClient, 'call'>,
  request: ApiRequest<Answer>,
): Promise<Answer> {
  await client.call({ ...whoAmI, once: false });
  return client.call({ ...request, timeout: LONGEST_MS });
}
