import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isRefusal } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { unanswered } from '#core/api/server-needed.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database, Transaction } from '#core/db/database.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { sampleNotice } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { hasUnsentChanges } from './outbox.ts';
import { syncEngineProvider } from './sync-providers.ts';

interface ServerCall {
  readonly path: string;
  /** What to say where the server cannot be reached. */
  readonly offline?: Text;
}

/** New values of rows that only the server writes. Sending them twice does no harm. */
interface ServerChange extends ServerCall {
  readonly method?: 'PUT' | 'PATCH' | 'DELETE';
  readonly body: object;
  /** Stores what the answer says. The next sync brings the rest. */
  readonly store?: (tx: Transaction, answer: unknown, tenantId: string) => Promise<unknown>;
}

interface ServerDeed extends Omit<ServerChange, 'method'> {
  /** The same for every try, as `useForm` gives it: the server then does the thing once. */
  readonly id: string;
}

/** A question about the shop's rows. It changes nothing. */
interface ServerQuestion extends ServerCall {
  readonly query?: Readonly<Record<string, string>>;
  /** Sent along where the question is too long for an address. */
  readonly body?: object;
}

/**
 * For things that only the server can do, because two devices could contradict each other. What waits on this device is sent
 * first, and the answer shows at once.
 *
 *     const server = container.read(serverActionProvider);
 *     await server.act({ id, path: '/api/v1/refunds', body: refund, store: storeBookedMoney });
 *     await server.change({ path: url`/api/v1/parts/${partId}`, body: { barcode }, store: storePart });
 *     const answer = await server.ask({ path: url`/api/v1/customers/${customerId}/statement`, query });
 *
 * Without an answer it throws a `ServerNeeded`. The server may still have done it, so another try uses the same `id`.
 */
export interface ServerAction {
  act(deed: ServerDeed): Promise<unknown>;
  change(change: ServerChange): Promise<unknown>;
  ask(question: ServerQuestion): Promise<unknown>;
  /** The calls to this path that got no answer: the server may have done them. */
  unanswered(path: string): readonly Unanswered[];
  /** Forgets an unanswered call whose outcome is known by now, for instance from the sync. */
  settle(id: string): void;
}

interface Unanswered {
  readonly id: string;
  readonly path: string;
  readonly body: object;
}

/** The action concerns sample data, which the server does not know. */
export class SampleStaysHere extends ExplainedError {
  override name = 'SampleStaysHere';

  constructor() {
    super('SampleStaysHere', sampleNotice);
  }
}

interface Context {
  readonly api: Pick<ApiClient, 'call'>;
  readonly database: Database;
  readonly tenantId: () => string;
  /** Sends what waits on this device, and fetches what an answer leaves out. */
  readonly sync: () => unknown;
  /** The server has done it, but this device could not store the answer. */
  readonly notStored: (error: unknown) => void;
}

export const serverActionProvider = service('serverAction', (ref) =>
  createServerAction({
    api: ref.watch(apiClientProvider),
    database: ref.watch(appDatabaseProvider),
    tenantId: () => ref.read(shopIdProvider) ?? '',
    sync: () => ref.read(syncEngineProvider).requestSync(),
    notStored: (error) => noteFailure(ref, error),
  }),
);

export function createServerAction({ api, database, tenantId, sync, notStored }: Context): ServerAction {
  /** Calls without an answer, by id. A second try repeats the first request, whatever the form says by then. */
  const waiting = new Map<string, Unanswered>();

  async function call(request: ApiRequest, offline: Text | undefined): Promise<unknown> {
    const told = JSON.stringify(request);
    for (const id of await sampleRowIds(database)) if (told.includes(id)) throw new SampleStaysHere();
    // The server must know the customer or payment in question, which may have been made a moment ago.
    if (await hasUnsentChanges(database)) await sync();
    return api.call(request).catch(unanswered(offline));
  }

  async function once({ id, path, offline, body }: ServerDeed): Promise<unknown> {
    const first = waiting.get(id)?.body ?? body;
    waiting.set(id, { id, path, body: first });
    try {
      const answer = await call({ method: 'POST', path, id, body: first }, offline);
      waiting.delete(id);
      return answer;
    } catch (error) {
      if (isRefusal(error)) waiting.delete(id);
      throw error;
    }
  }

  async function takeOver(answering: Promise<unknown>, { store }: ServerChange): Promise<unknown> {
    const shopId = tenantId();
    const answer = await answering;
    if (store) await database.transaction((tx) => store(tx, answer, shopId)).catch(notStored);
    void sync();
    return answer;
  }

  return {
    act: (deed) => takeOver(once(deed), deed),
    change({ method = 'PATCH', ...change }) {
      const { path, body, offline } = change;
      return takeOver(call({ method, path, body }, offline), change);
    },
    unanswered: (path) => [...waiting.values()].filter((sent) => sent.path === path),
    settle: (id) => void waiting.delete(id),
    ask: ({ offline, body, ...question }) =>
      call({ ...question, ...(body && { method: 'POST', body }) }, offline),
  };
}
