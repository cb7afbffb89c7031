import { newId } from '#core/data/new-id.ts';
import type { ApiRequest } from './api-request.ts';

/** Who sends the requests of this device. */
export interface Sender {
  readonly language: () => string;
  readonly deviceId: () => Promise<string>;
  /** Version and platform, where both are known. */
  readonly app: () => Promise<{ version: string; platform: string } | undefined>;
}

/** The headers of a request, except for the session's token. Repeated tries must use the same ones. */
export async function headersOf(request: ApiRequest, sender: Sender): Promise<Headers> {
  const { method = 'GET', id, body } = request;
  const headers = new Headers(request.headers);
  if (!headers.has('accept')) headers.set('accept', 'application/json');
  if (!headers.has('accept-language')) headers.set('accept-language', sender.language());
  headers.set('x-device-id', await sender.deviceId());
  const app = await sender.app().catch(() => undefined);
  if (app) {
    headers.set('x-app-version', app.version);
    headers.set('x-app-platform', app.platform);
  }
  if (method !== 'GET') headers.set('idempotency-key', id ?? newId());
  if (body !== undefined && !(body instanceof FormData)) headers.set('content-type', 'application/json');
  return headers;
}
