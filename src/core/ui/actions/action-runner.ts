export interface ActionState {
  /** It takes long enough to be noticed. */
  readonly busy: boolean;
  readonly error?: unknown;
}

/** Most work on this device is done sooner. Showing that it is being done would only delay what comes of it. */
const NOTICED_MS = 200;

/**
 * The logic of `useAction`, without React: runs the work once at a time, and passes results only to a screen that is still
 * open.
 */
export class ActionRunner<Arguments extends unknown[], Result> {
  readonly #changed: (state: ActionState) => void;
  #work: ((...args: Arguments) => Promise<Result>) | undefined;
  #done: ((result: Result) => unknown) | undefined;
  #unseen: ((error: unknown) => void) | undefined;
  #isRunning = false;
  #shown = false;
  #results: Result[] = [];

  constructor(changed: (state: ActionState) => void) {
    this.#changed = changed;
  }

  /** `unseen` receives failures that happened after the screen was closed. */
  follow(
    work: (...args: Arguments) => Promise<Result>,
    done?: (result: Result) => unknown,
    unseen?: (error: unknown) => void,
  ): void {
    this.#work = work;
    this.#done = done;
    this.#unseen = unseen;
  }

  readonly run = async (...args: Arguments): Promise<void> => {
    if (this.#isRunning || !this.#work) return;
    this.#isRunning = true;
    // The failure of the last try.
    this.#changed({ busy: false });
    const noticed = setTimeout(() => this.#changed({ busy: true }), NOTICED_MS);
    try {
      this.#results.push(await this.#work(...args));
      this.#changed({ busy: false });
    } catch (error) {
      this.#changed({ busy: false, error });
      if (!this.#shown) this.#unseen?.(error);
    } finally {
      clearTimeout(noticed);
      this.#isRunning = false;
    }
    this.#handOver();
  };

  /** Whether it runs at this moment, noticed or not. */
  readonly isRunning = (): boolean => this.#isRunning;

  show(): void {
    this.#shown = true;
    this.#handOver();
  }

  hide(): void {
    this.#shown = false;
  }

  #handOver(): void {
    if (!this.#shown) return;
    for (const result of this.#results.splice(0)) this.#done?.(result);
  }
}
