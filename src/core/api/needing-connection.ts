import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { Text } from '#core/l10n/text.ts';
import { isOutOfReach } from './api-error.ts';

/**
 * Makes a call, and where no answer comes, fails with what the server is needed for.
 *
 *     await needingConnection(needsConnection, () => parts.deactivate(id));
 */
export async function needingConnection<T>(words: Text, call: () => Promise<T>): Promise<T> {
  try {
    return await call();
  } catch (error) {
    throw isOutOfReach(error) ? new ExplainedError(String(error), words) : error;
  }
}
