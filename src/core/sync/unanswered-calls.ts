import { readList } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Database } from '#core/db/database.ts';
import type { Clock } from '#core/time/clock.ts';
import { DAY } from '#core/time/durations.ts';
import { readState, writeState } from './sync-state.ts';

/** A call that got no answer: the server may have carried it out. */
export interface Unanswered {
  readonly id: string;
  readonly path: string;
  readonly body: object;
  readonly sentAt: number;
}

/**
 * The calls without an answer. They outlast a restart, as a power cut can take the answer and the page at once: whoever then takes
 * the same payment again still hears that it is booked. After a day the server knows no call again by its id.
 */
export class UnansweredCalls {
  readonly #database: Database;
  readonly #now: Clock;
  #read: Promise<Map<string, Unanswered>> | undefined;

  constructor(database: Database, now: Clock) {
    this.#database = database;
    this.#now = now;
  }

  async list(): Promise<readonly Unanswered[]> {
    const calls = [...(await this.#calls()).values()];
    return calls.filter(({ sentAt }) => sentAt > this.#now() - DAY);
  }

  /** Returns what to send: a second try repeats the first request, whatever the form says by then. */
  async begin(call: Omit<Unanswered, 'sentAt'>): Promise<Unanswered> {
    const first = (await this.list()).find(({ id }) => id === call.id);
    if (first) return first;
    const begun = { ...call, sentAt: this.#now() };
    (await this.#calls()).set(call.id, begun);
    await this.#store();
    return begun;
  }

  async end(id: string): Promise<void> {
    if ((await this.#calls()).delete(id)) await this.#store();
  }

  #calls(): Promise<Map<string, Unanswered>> {
    this.#read ??= readState(this.#database, 'unanswered_calls').then((stored) => {
      const calls = readList(stored, (call) => objectOf(call) as unknown as Unanswered);
      return new Map(calls.map((call) => [call.id, call]));
    });
    return this.#read;
  }

  async #store(): Promise<void> {
    const open = await this.list();
    await writeState(this.#database, 'unanswered_calls', open.length > 0 ? JSON.stringify(open) : undefined);
  }
}
