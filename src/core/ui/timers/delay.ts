/**
 * Calls a function when enough time has passed since the last `start`. While paused, for instance because its page is hidden,
 * the remaining time stands still.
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

  /** Runs a waiting call immediately, if there is one. */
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
