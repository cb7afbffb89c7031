/** How often those that wait are looked at. */
const LOOK_MS = 50;

interface Waiting {
  readonly isHidden: () => boolean;
  readonly begin: () => void;
}

/**
 * The order in which live queries run after a commit: first those that people look at, then those of hidden pages, one after
 * another.
 *
 *     const value = await order.run(isHidden, () => load(read));
 */
export class VisibleFirst {
  #waiting: Waiting[] = [];
  #running = 0;
  #next: ReturnType<typeof setTimeout> | undefined;

  async run<T>(isHidden: () => boolean, work: () => Promise<T>): Promise<T> {
    if (isHidden()) {
      await new Promise<void>((begin) => {
        this.#waiting.push({ isHidden, begin });
        this.#goOn();
      });
    }
    this.#running++;
    try {
      return await work();
    } finally {
      this.#running--;
      this.#goOn();
    }
  }

  /** Later, as what has just been read is drawn first. */
  #goOn(after = 0): void {
    clearTimeout(this.#next);
    if (this.#waiting.length === 0) return;
    this.#next = setTimeout(() => {
      const shownSince = this.#waiting.filter(({ isHidden }) => !isHidden());
      const next = this.#running > 0 ? [] : this.#waiting.slice(0, 1);
      const turn = new Set(shownSince.length > 0 ? shownSince : next);
      this.#waiting = this.#waiting.filter((one) => !turn.has(one));
      for (const { begin } of turn) begin();
      // Somebody may open the page of one that waits, which does not have to wait for a long report then.
      this.#goOn(LOOK_MS);
    }, after);
  }
}
