import { Refusal } from './refusal.ts';

/** Lets something be tried a few times only, so that nobody gets far by guessing. */
export class Attempts {
  readonly #spent = new Map<string, { count: number; since: number }>();
  readonly #now: () => number;
  readonly #most: number;
  readonly #period: number;

  /** At most so many times within the period, in milliseconds. */
  constructor(now: () => number, most: number, period: number) {
    this.#now = now;
    this.#most = most;
    this.#period = period;
  }

  /** Counts before the answer is known: a hundred guesses at once are a hundred guesses. */
  spend(key: string, code = 'too_many_attempts'): void {
    const now = this.#now();
    for (const [other, { since }] of this.#spent) if (now >= since + this.#period) this.#spent.delete(other);
    const spent = this.#spent.get(key) ?? { count: 0, since: now };
    if (spent.count >= this.#most) {
      const wait = Math.ceil((spent.since + this.#period - now) / 1000);
      throw new Refusal(429, code, { meta: { retry_after: wait } });
    }
    this.#spent.set(key, { ...spent, count: spent.count + 1 });
  }

  /** After a success. */
  forget(key: string): void {
    this.#spent.delete(key);
  }
}
