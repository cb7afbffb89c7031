import { soon } from '#core/api/answer-parts.ts';
import { url } from '#core/api/url.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { family, live } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';

/** Somebody is typing a name. */
const PATIENCE_MS = 1000;

/**
 * The ids of the members who may see a repair, which only the server knows. Undefined if it cannot be reached: whoever is
 * mentioned then hears of it only if they may see it.
 */
export const caseReadersProvider = family((caseId: string) =>
  live<readonly unknown[] | undefined>(
    'caseReaders',
    (ref) => (emit) => {
      const question = {
        path: url`/api/v1/cases/${caseId}/readers`,
        read: (answer: unknown) => required(asObject(answer), 'data', 'list'),
      };
      const isOnline = ref.read(isOnlineProvider);
      const answer = isOnline
        ? soon(ref.read(serverActionProvider).ask(question), PATIENCE_MS).catch(() => undefined)
        : Promise.resolve(undefined);
      void answer.then(emit);
      return () => {};
    },
    { whileWatched: true },
  ),
);
