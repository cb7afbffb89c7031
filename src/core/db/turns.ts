/** Lets calls run at the same time, except during a transaction: then all others queue up behind it. */
export class Turns {
  readonly #line: (() => void)[] = [];
  #taken = false;

  get waiting(): number {
    return this.#line.length;
  }

  together<T>(work: () => Promise<T>): Promise<T> {
    if (!this.#taken) return work();
    return new Promise((resolve, reject) => this.#line.push(() => work().then(resolve, reject)));
  }

  alone<T>(work: () => Promise<T>): Promise<T> {
    return this.together(async () => {
      this.#taken = true;
      try {
        return await work();
      } finally {
        this.#taken = false;
        while (!this.#taken && this.#line.length > 0) this.#line.shift()?.();
      }
    });
  }
}
