import { isOutOfReach } from '#core/api/api-error.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { Text } from '#core/l10n/text.ts';

/** Where the server cannot be reached, says what it is needed for. */
export async function needingConnection<T>(words: Text, call: () => Promise<T>): Promise<T> {
  try {
    return await call();
  } catch (error) {
    throw isOutOfReach(error) ? new ExplainedError(String(error), words) : error;
  }
}
