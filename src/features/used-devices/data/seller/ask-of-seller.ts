import { recordIn } from '#core/api/own-answer.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import type { JsonObject } from '#core/data/json.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Ref } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';

/** Asks the server for data about a seller that only it has. Throws `ServerNeeded` if it cannot be reached. */
export async function askOfSeller(
  ref: Pick<Ref, 'read'>,
  question: { readonly path: string; readonly offline: Text },
): Promise<JsonObject> {
  // Fails at once without a connection. Somebody is waiting at the counter.
  if (!ref.read(isOnlineProvider)) throw new ServerNeeded(question.offline);
  return ref.read(serverActionProvider).ask({ ...question, read: recordIn });
}
