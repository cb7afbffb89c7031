import { soon } from '#core/api/answer-parts.ts';
import { type ApiClient, PATIENCE } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isRefusal } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { answersHeardProvider } from '#core/api/hear-answer.ts';
import { ServerNeeded, unanswered } from '#core/api/server-needed.ts';
import { isJsonObject } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database, Reader, Transaction } from '#core/db/database.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { sampleNotice } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { type Clock, clockProvider } from '#core/time/clock.ts';
import { hasUnsentChanges } from './outbox.ts';
import { syncEngineProvider } from './sync-providers.ts';
import { type Unanswered, UnansweredCalls } from './unanswered-calls.ts';

interface ServerCall<Answer> {
  readonly path: string;
  /** Reads the answer, or refuses it as not the server's. See `ApiRequest`. */
  readonly read: NonNullable<ApiRequest<Answer>['read']>;
  /** What to say where the server cannot be reached. */
  readonly offline?: Text;
}

/** New values of rows that only the server writes. Sending them twice does no harm. */
interface ServerChange<Answer> extends ServerCall<Answer> {
  readonly method?: 'PUT' | 'PATCH' | 'DELETE';
  readonly body: object;
  /** Stores what the answer says. The next sync brings the rest. */
  readonly store?: (tx: Transaction, answer: Answer, tenantId: string) => Promise<unknown>;
}

interface ServerDeed<Answer> extends Omit<ServerChange<Answer>, 'method'> {
  /** The same for every try, as `useForm` gives it: the server then does the thing once. */
  readonly id: string;
  /** Older servers answer some deeds by an empty object, as anybody could. Then the synced rows tell whether it is done. */
  readonly isDone?: (read: Reader) => Promise<boolean>;
  /**
   * People who get no answer correct what they typed and save again. Says what the earlier tries have made after all, so that
   * it is not there twice.
   */
  readonly findMade?: (lost: readonly Unanswered[], read: Reader) => Promise<MadeBefore | undefined>;
  /** Whether the earlier try can have been for the same. Without it, all tries at this path can. */
  readonly isForSame?: (lost: Unanswered) => boolean;
}

/** A question about the shop's rows. It changes nothing. */
interface ServerQuestion<Answer> extends ServerCall<Answer> {
  readonly query?: Readonly<Record<string, string>>;
  /** Sent along where the question is too long for an address. */
  readonly body?: object;
}

/**
 * For things that only the server can do, because two devices could contradict each other. What waits on this device is sent
 * first, and the answer shows at once.
 *
 *     const server = container.read(serverActionProvider);
 *     await server.act({ id, path: '/api/v1/refunds', body: refund, read: readBookedMoney, store: storeBookedMoney });
 *     await server.change({ method: 'DELETE', path: url`/api/v1/roles/${roleId}`, body: {}, read: done });
 *     const statement = await server.ask({ path, query, read: readStatement });
 *
 * Without an answer it throws a `ServerNeeded`. The server may still have done it, so another try uses the same `id`.
 */
export interface ServerAction {
  act<Answer>(deed: ServerDeed<Answer>): Promise<Answer>;
  change<Answer>(change: ServerChange<Answer>): Promise<Answer>;
  ask<Answer>(question: ServerQuestion<Answer>): Promise<Answer>;
  /**
   * Sends what waits on this device, and fetches the rest. Says whether that went well, and throws if the server stays silent for
   * longer than people wait.
   */
  catchUp(): Promise<boolean>;
  /** The calls to this path that got no answer, for what can also be done without the server. */
  unanswered(path: string): Promise<readonly Unanswered[]>;
}

/** The unanswered call that was carried out, and what its author is told. */
interface MadeBefore {
  readonly id: string;
  readonly told: ExplainedError;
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
  /** Whether the last sync failed. */
  readonly isBehind: () => boolean;
  /** Goes up with every answer of the server. */
  readonly answersHeard: () => number;
  /** The server has done it, but this device could not store the answer. */
  readonly notStored: (error: unknown) => void;
  readonly now: Clock;
}

export const serverActionProvider = service('serverAction', (ref) =>
  createServerAction({
    api: ref.watch(apiClientProvider),
    database: ref.watch(appDatabaseProvider),
    tenantId: () => ref.read(shopIdProvider) ?? '',
    sync: () => ref.read(syncEngineProvider).requestSync(),
    isBehind: () => ref.read(syncEngineProvider).status.lastFailure !== undefined,
    answersHeard: () => ref.read(answersHeardProvider),
    notStored: (error) => noteFailure(ref, error),
    now: ref.read(clockProvider),
  }),
);

export function createServerAction(context: Context): ServerAction {
  const { api, database, tenantId, sync, isBehind, notStored, answersHeard, now } = context;
  const waiting = new UnansweredCalls(database, now);
  const unansweredAt = async (path: string) => (await waiting.list()).filter((sent) => sent.path === path);
  const forget = (id: string) => waiting.end(id).catch(notStored);

  async function catchUp(): Promise<boolean> {
    const syncing = Promise.resolve(sync());
    // Much work takes its time. But then the server answers again and again.
    for (let heard: number | undefined; heard !== answersHeard(); ) {
      heard = answersHeard();
      const isOver = await soon(syncing, PATIENCE).then(
        () => true,
        () => false,
      );
      if (isOver) return !isBehind();
    }
    throw new ServerNeeded();
  }

  /** The server must know the customer or payment in question, which may have been made a moment ago. */
  async function sendWhatItNeeds(request: object, offline: Text | undefined): Promise<void> {
    const told = JSON.stringify(request);
    for (const id of await sampleRowIds(database)) if (told.includes(id)) throw new SampleStaysHere();
    if (await hasUnsentChanges(database)) await catchUp().catch(unanswered(offline));
  }

  async function call<Answer>(request: ApiRequest<Answer>, offline: Text | undefined): Promise<Answer> {
    await sendWhatItNeeds(request, offline);
    return api.call(request).catch(unanswered(offline));
  }

  async function once<Answer>({
    id,
    path,
    offline,
    body,
    read,
    isDone,
  }: ServerDeed<Answer>): Promise<Answer> {
    await sendWhatItNeeds({ path, body }, offline);
    const first = await waiting.begin({ id, path, body });
    try {
      let isOpen = false;
      const request: ApiRequest<Answer> = {
        method: 'POST',
        path,
        id,
        body: first.body,
        read(given, isNamed) {
          isOpen = isDone !== undefined && isJsonObject(given) && Object.keys(given).length === 0;
          return isOpen ? (undefined as Answer) : read(given, isNamed);
        },
      };
      const answer = await api.call(request).catch(unanswered(offline));
      if (isOpen) {
        await catchUp();
        if (!(await isDone?.(database))) throw new ServerNeeded(offline);
      }
      await forget(id);
      return answer;
    } catch (error) {
      if (isRefusal(error)) await forget(id);
      throw error;
    }
  }

  async function refuseIfMade({
    id,
    path,
    offline,
    findMade,
    isForSame = () => true,
  }: Omit<ServerDeed<unknown>, 'read' | 'store'>): Promise<void> {
    if (!findMade) return;
    const lost = (await unansweredAt(path)).filter((sent) => sent.id !== id && isForSame(sent));
    if (lost.length === 0) return;
    // What the server has made may be missing here until then.
    if (!(await catchUp().catch(unanswered(offline)))) throw new ServerNeeded(offline);
    const made = await findMade(lost, database);
    // If there is nothing of them by now, they never arrived.
    await Promise.all((made ? [made] : lost).map(({ id }) => forget(id)));
    if (made) throw made.told;
  }

  async function takeOver<Answer>(
    answering: Promise<Answer>,
    { store }: Pick<ServerChange<Answer>, 'store'>,
  ): Promise<Answer> {
    const shopId = tenantId();
    const answer = await answering;
    if (store) await database.transaction((tx) => store(tx, answer, shopId)).catch(notStored);
    void sync();
    return answer;
  }

  return {
    async act(deed) {
      await refuseIfMade(deed);
      return takeOver(once(deed), deed);
    },
    change({ method = 'PATCH', ...change }) {
      const { path, body, offline, read } = change;
      return takeOver(call({ method, path, body, read }, offline), change);
    },
    catchUp,
    unanswered: unansweredAt,
    ask: ({ offline, body, ...question }) =>
      call({ ...question, ...(body && { method: 'POST', body }) }, offline),
  };
}
