import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { isJsonObject } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Database } from '#core/db/database.ts';
import { service } from '#core/providers/index.ts';
import { readState, writeState } from '#core/sync/sync-state.ts';

/** Remembers whether the member has seen the guided tour. Undefined if nobody is signed in. */
export const tourFlagProvider = service('tourFlag', (ref) => {
  const session = ref.watch(syncSessionProvider);
  return (
    session && new TourFlag(ref.watch(appDatabaseProvider), ref.watch(apiClientProvider), session.userId)
  );
});

/** Stored on this device at once, and on the server as soon as possible, for the member's other devices. */
class TourFlag {
  readonly #database: Database;
  readonly #api: ApiClient;
  readonly #key: `onboarding.tour_done.${string}`;

  constructor(database: Database, api: ApiClient, userId: string) {
    this.#database = database;
    this.#api = api;
    this.#key = `onboarding.tour_done.${userId}`;
  }

  /** If only the server knows and cannot be reached, the tour is not shown this time. */
  async shouldShow(): Promise<boolean> {
    const known = await readState(this.#database, this.#key);
    if (known === 'pending') void this.#tellServer();
    if (known) return false;
    try {
      if (!(await this.#api.call({ path: '/api/v1/me', read: hasHadTour }))) return true;
    } catch {
      return false;
    }
    await writeState(this.#database, this.#key, 'synced');
    return false;
  }

  async markCompleted(): Promise<void> {
    await writeState(this.#database, this.#key, 'pending');
    await this.#tellServer();
  }

  async #tellServer(): Promise<void> {
    try {
      await this.#api.call({ method: 'PATCH', path: '/api/v1/me', body: { tour_completed: true } });
    } catch {
      return; // Sent to the server the next time.
    }
    await writeState(this.#database, this.#key, 'synced');
  }
}

/** Reads the member's profile, which can be the answer itself, its `data`, or the `user` in either. */
function hasHadTour(answer: unknown): boolean {
  const data = isJsonObject(answer) && isJsonObject(answer.data) ? answer.data : answer;
  const user = isJsonObject(data) && isJsonObject(data.user) ? data.user : data;
  return isJsonObject(user) && (user.tour_completed_at ?? null) !== null;
}
