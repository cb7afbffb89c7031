/**
 * Runs steps one after another. Going back or forward in the browser's history takes a moment: further steps wait until
 * the browser has arrived.
 *
 *     steps.add(() => steps.travel(-1));
 *     steps.add(showPage); // runs once `arrive` and `goOn` were called
 */
export class HistorySteps {
  #isTravelling = false;
  readonly #waiting: (() => void)[] = [];

  get isTravelling(): boolean {
    return this.#isTravelling;
  }

  add(step: () => void): void {
    this.#waiting.push(step);
    this.goOn();
  }

  goOn(): void {
    while (!this.#isTravelling) {
      const step = this.#waiting.shift();
      if (!step) return;
      step();
    }
  }

  travel(distance: number): void {
    this.#isTravelling = true;
    history.go(distance);
  }

  /** Returns whether `travel` has led here. Otherwise the user went back or forward. */
  arrive(): boolean {
    const isOurs = this.#isTravelling;
    this.#isTravelling = false;
    return isOurs;
  }
}
