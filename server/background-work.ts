/** Work that the server finishes after it has answered, such as a file that takes long to make. */
export class BackgroundWork {
  readonly #running = new Set<Promise<unknown>>();
  #isEnding = false;

  /** Long work checks this now and then: it stops when the server ends, and goes on at the next start. */
  get isEnding(): boolean {
    return this.#isEnding;
  }

  /** Notes work that was begun, and returns it. The work handles its own errors. */
  add<T>(work: Promise<T>): Promise<T> {
    this.#running.add(work);
    const forget = () => this.#running.delete(work);
    work.then(forget, forget);
    return work;
  }

  /** Resolves once no work is left. The database stays open until then. */
  async done(): Promise<void> {
    while (this.#running.size > 0) await Promise.allSettled(this.#running);
  }
  /** Called before the server ends: asks the work to stop, and waits for it. */
  end(): Promise<void> {
    this.#isEnding = true;
    return this.done();
  }
}
