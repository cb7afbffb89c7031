/** What the server goes on with after it has answered: a file that takes long to make, say. */
export class BackgroundWork {
  readonly #running = new Set<Promise<unknown>>();
  #isEnding = false;

  /** Long work looks at this now and then, stops, and goes on at the next start. */
  get isEnding(): boolean {
    return this.#isEnding;
  }

  /** Takes note of work that was begun, and gives it back. It says itself what it fails for. */
  add<T>(work: Promise<T>): Promise<T> {
    this.#running.add(work);
    const forget = () => this.#running.delete(work);
    work.then(forget, forget);
    return work;
  }

  /** When nothing is under way any more. Until then, the database stays open. */
  async done(): Promise<void> {
    while (this.#running.size > 0) await Promise.allSettled(this.#running);
  }
  /** Before the server ends. */
  end(): Promise<void> {
    this.#isEnding = true;
    return this.done();
  }
}
