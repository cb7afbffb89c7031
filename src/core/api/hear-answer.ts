import { textOf } from '#core/data/json-values.ts';
import { appLoggerProvider } from '#core/log/app-logger.ts';
import { redactHttpPath } from '#core/log/redact.ts';
import { type Ref, state } from '#core/providers/index.ts';
import { acceptVersion, recommendUpdate, requireUpdate } from '#core/update/app-update.ts';
import type { FinishedCall } from './exchange.ts';

/** How often the server has answered since the start of the app. Whoever waits for it sees by this that it is back. */
export const answersHeardProvider = state('answersHeard', () => 0);

/** Logs a call to the server, and notes whether the answer asks for an update of the app. */
export function hearAnswer(ref: Pick<Ref, 'read' | 'set'>, call: FinishedCall): void {
  const { headers, error } = call;
  logCall(ref, call);
  if (error && error.status === undefined) return;
  ref.set(answersHeardProvider, (count) => count + 1);
  if (error?.kind === 'updateRequired') {
    const { min_version, download_url } = error.body?.meta ?? {};
    requireUpdate(ref, {
      minVersion: textOf(min_version) || undefined,
      downloadUrl: textOf(download_url) || undefined,
    });
    return;
  }
  // Files are given to every version.
  if (call.address.includes('/api/v1/')) acceptVersion(ref);
  if (headers?.get('x-app-update')?.trim().toLowerCase() === 'recommended') recommendUpdate(ref);
}

function logCall(ref: Pick<Ref, 'read'>, { method, address, milliseconds, status, error }: FinishedCall) {
  const logger = ref.read(appLoggerProvider);
  const fields = { method, path: redactHttpPath(address), ms: milliseconds, status: status ?? null };
  if (!error) logger.log('debug', 'http.response', fields);
  else
    logger.log(status && status < 500 ? 'info' : 'warning', 'http.error', { ...fields, error: error.code });
}
