import { readObject } from '#core/data/json.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import type { Clock } from '#core/time/clock.ts';
import { DAY } from '#core/time/durations.ts';
import { writeState } from './sync-state.ts';

/** A call that got no answer: the server may have carried it out. */
export interface Unanswered {
  readonly id: string;
  readonly path: string;
  readonly body: object;
  readonly sentAt: number;
}

const ofCall = sql`key LIKE 'unanswered_call.%'`;

/**
 * The calls without an answer. They outlast a restart, as a power cut can take the answer and the page at once: whoever then takes
 * the same payment again still hears that it is booked. After a day the server knows no call again by its id.
 */
export class UnansweredCalls {
  readonly #database: Database;
  readonly #now: Clock;

  constructor(database: Database, now: Clock) {
    this.#database = database;
    this.#now = now;
  }

  async list(): Promise<readonly Unanswered[]> {
    const stored = await this.#database.all(sql`SELECT * FROM ${syncState} WHERE ${ofCall}`, syncState);
    const calls = stored.map(({ value }) => readObject(value) as unknown as Unanswered);
    return calls.filter(({ sentAt }) => sentAt > this.#now() - DAY);
  }

  /** Returns what to send: a second try repeats the first request, whatever the form says by then. */
  async begin(call: Omit<Unanswered, 'sentAt'>): Promise<Unanswered> {
    const now = this.#now();
    const isOld = sql`json_extract(value, '$.sentAt') <= ${now - DAY}`;
    await this.#database.run(sql`DELETE FROM ${syncState} WHERE ${ofCall} AND ${isOld}`);
    const first = (await this.list()).find(({ id }) => id === call.id);
    if (first) return first;
    const begun = { ...call, sentAt: now };
    await writeState(this.#database, `unanswered_call.${call.id}`, JSON.stringify(begun));
    return begun;
  }

  end(id: string): Promise<void> {
    return writeState(this.#database, `unanswered_call.${id}`, undefined);
  }
}
