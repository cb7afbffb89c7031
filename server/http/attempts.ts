import { Refusal, type RefusalCode } from './refusal.ts';

/** Limits how often something can be tried, to stop guessing. */
export class Attempts {
  readonly #spent = new Map<string, { count: number; since: number }>();
  readonly #now: () => number;
  readonly #most: number;
  readonly #period: number;

  /** Allows `most` attempts in a period of so many milliseconds. */
  constructor(now: () => number, most: number, period: number) {
    this.#now = now;
    this.#most = most;
    this.#period = period;
  }

  /** Counts an attempt. Call it before the check, so that many guesses sent at once all count. */
  spend(key: string, code?: RefusalCode): void {
    const refusal = this.refusal(key, code);
    if (refusal) throw refusal;
  }

  /** Counts an attempt, too. Returns the refusal if there were too many, for those who have something else to try. */
  refusal(key: string, code: RefusalCode = 'too_many_attempts'): Refusal | undefined {
    const now = this.#now();
    for (const [other, { since }] of this.#spent) if (now >= since + this.#period) this.#spent.delete(other);
    const spent = this.#spent.get(key) ?? { count: 0, since: now };
    if (spent.count >= this.#most) {
      const wait = Math.ceil((spent.since + this.#period - now) / 1000);
      return new Refusal(429, code, { meta: { retry_after: wait } });
    }
    this.#spent.set(key, { ...spent, count: spent.count + 1 });
    return undefined;
  }

  /** Forgets the attempts after a success. */
  forget(key: string): void {
    this.#spent.delete(key);
  }
}
