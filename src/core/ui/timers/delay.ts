/**
 * Runs something once a while has passed since the last call. Paused, as when its page is hidden, it keeps what is due
 * and goes on with the rest of the time.
 */
export class Delay<Arguments extends unknown[]> {
  readonly #run: (...args: Arguments) => unknown;
  readonly #ms: number;
  #due: { args: Arguments; at: number } | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(run: (...args: Arguments) => unknown, ms: number) {
    this.#run = run;
    this.#ms = ms;
  }

  start(...args: Arguments): void {
    this.#due = { args, at: performance.now() + this.#ms };
    this.resume();
  }

  cancel(): void {
    this.#due = undefined;
    this.pause();
  }

  /** Runs at once what is due later, if anything is. */
  finish(): void {
    const due = this.#due;
    this.cancel();
    if (due) this.#run(...due.args);
  }

  pause(): void {
    clearTimeout(this.#timer);
  }

  resume(): void {
    this.pause();
    if (this.#due) this.#timer = setTimeout(() => this.finish(), this.#due.at - performance.now());
  }
}
