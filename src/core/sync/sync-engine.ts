import { ApiError } from '#core/api/api-error.ts';
import { type ExchangeContext, exchangeRows } from './exchange-rows.ts';
import { pauseAfterFailures } from './pause-after-failures.ts';
import { shopDatabase } from './shop-database.ts';
import { pullCursorVersion } from './sync-messages.ts';
import { readState, readStateNumber, writeState } from './sync-state.ts';

/** A server that can be reached has answered by then. */
const LONGEST_DOUBT_MS = 10_000;

export type SyncPhase = 'idle' | 'running' | 'offline' | 'blocked' | 'error';

/** What the engine is doing, or why it stopped. */
export interface SyncEngineStatus {
  readonly phase: SyncPhase;
  /** How the last pass failed. It stays while another pass tries: only a success shows that the server is back. */
  readonly lastFailure?: SyncPhase | undefined;
  readonly lastError?: unknown;
  readonly lastSuccessAt?: number | undefined;
}

export interface SyncEngineContext extends ExchangeContext {
  /** The signed-in shop, with a session that the server knows. */
  readonly shopId: () => string | undefined;
  readonly statusChanged: (status: SyncEngineStatus) => void;
  /** Runs once the rows are in step, for files and the like. It reports its own failures, and can ask for another pass. */
  readonly afterSuccess?: (syncAgain: () => void) => Promise<unknown>;
  readonly random?: () => number;
}

/**
 * Keeps this device and the server in step, one pass at a time: sends what was changed here, takes over what changed
 * elsewhere. A pass that fails is tried again later, each time after a longer wait.
 */
export class SyncEngine {
  readonly #context: SyncEngineContext;
  #status: SyncEngineStatus = { phase: 'idle' };
  #running: Promise<void> | undefined;
  /** Stands for the data that passes work on. `instead` replaces it, and the running pass sees that it is given up. */
  #localData = {};
  #asked = false;
  #failures = 0;
  /** Counts the sessions, so that a late refusal of the last session does not block the next one. */
  #sessions = 0;
  #retry: ReturnType<typeof setTimeout> | undefined;
  #stopped = false;
  /** When the last pass began, by this device's clock. */
  lastStartedAt: number | undefined;

  constructor(context: SyncEngineContext) {
    this.#context = context;
  }

  get isWaitingToRetry(): boolean {
    return this.#retry !== undefined;
  }

  get status(): SyncEngineStatus {
    return this.#status;
  }

  /** The first pass after the app was opened. */
  async start(): Promise<void> {
    this.#setStatus({ ...this.#status, lastSuccessAt: await this.#lastSuccess() });
    await this.sync();
  }

  /** Syncs now, or once more after the running pass. Never fails: the status tells how it went. */
  sync(): Promise<void> {
    if (this.#stopped) return Promise.resolve();
    this.#asked = true;
    this.#running ??= this.#passes();
    return this.#running;
  }

  /** Syncs at once because somebody asked, without waiting for the next retry, and counts failures from the start again. */
  requestSync(): Promise<void> {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.#failures = 0;
    return this.sync();
  }

  /** The server announces something new, up to this version. */
  async onNudge(latestVersion?: number): Promise<void> {
    if (this.#stopped || this.#retry !== undefined) return;
    if (latestVersion) {
      const known = pullCursorVersion(await readState(this.#context.database, 'pull_cursor'));
      if (known !== undefined && known >= latestVersion) return;
    }
    await this.sync();
  }

  /** The server has fallen silent. A pass can take minutes to fail, and the app must not say “synced” until then. */
  async onSilence(): Promise<void> {
    if (this.isWaitingToRetry) return;
    const isLate = setTimeout(
      () => this.#setStatus({ ...this.#status, lastFailure: 'offline' }),
      LONGEST_DOUBT_MS,
    );
    await (this.#running ?? this.sync());
    clearTimeout(isLate);
  }

  /** Ends a block: the server may accept a new session, or a new version of the app. */
  resetBlocked(): void {
    this.#sessions++;
    if (this.#status.phase === 'blocked')
      this.#setStatus({ phase: 'idle', lastSuccessAt: this.#status.lastSuccessAt });
  }

  /** Runs work on the local data between two passes, so that no pass sees it half done. */
  async between(work: () => Promise<void>): Promise<void> {
    while (this.#running !== undefined) await this.#running;
    const done = work();
    this.#running = done.catch(() => {}).then(() => this.#passes());
    await done;
  }

  /**
   * Replaces the local data without waiting for the running pass, which then writes nothing more. The next pass goes on from
   * the new data.
   */
  async instead(work: () => Promise<void>): Promise<void> {
    const localData = {};
    this.#localData = localData;
    this.#asked = true;
    const done = work();
    // The work may have replaced the data once more, and that call has started the passes already.
    this.#running = done
      .catch(() => {})
      .then(() => (localData === this.#localData ? this.#passes() : undefined));
    await done;
  }

  async stop(): Promise<void> {
    this.#stopped = true;
    clearTimeout(this.#retry);
    await this.#running;
  }

  /**
   * The loop ends only when no sync was asked for meanwhile. Nothing can come between that check and the end, so no request is
   * lost.
   */
  async #passes(): Promise<void> {
    const localData = this.#localData;
    try {
      while (this.#asked && !this.#stopped && localData === this.#localData) {
        this.#asked = false;
        await this.#pass(() => localData !== this.#localData);
      }
    } finally {
      if (localData === this.#localData) this.#running = undefined;
    }
  }

  async #pass(isGivenUp: () => boolean): Promise<void> {
    const { clock, afterSuccess } = this.#context;
    const shopId = this.#context.shopId();
    if (!shopId || this.#status.phase === 'blocked') return;
    const database = shopDatabase(this.#context.database, shopId, isGivenUp);
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.lastStartedAt = clock.now();
    const session = this.#sessions;
    const lastSuccessAt = await this.#lastSuccess();
    this.#setStatus({ phase: 'running', lastFailure: this.#status.lastFailure, lastSuccessAt });
    try {
      await exchangeRows({ ...this.#context, database, isOver: isGivenUp });
      this.#failures = 0;
      const now = clock.now();
      await writeState(database, 'last_success_at', now);
      this.#setStatus({ phase: 'idle', lastSuccessAt: now });
      afterSuccess?.(() => void this.sync()).catch(() => {});
    } catch (error) {
      if (isGivenUp()) return;
      if (error instanceof ApiError && error.kind === 'cancelled') {
        // Another member has taken over the device: nothing went wrong.
        this.#setStatus({ phase: 'idle', lastFailure: this.#status.lastFailure, lastSuccessAt });
        return this.#retryLater(error);
      }
      const isLate = session !== this.#sessions;
      const phase = isLate ? 'error' : phaseAfter(error);
      this.#setStatus({ phase, lastFailure: phase, lastError: error, lastSuccessAt });
      if (phase !== 'blocked') this.#retryLater(error);
    }
  }

  /** Read each time, as the data may belong to another shop by now. */
  #lastSuccess(): Promise<number | undefined> {
    return readStateNumber(this.#context.database, 'last_success_at').catch(() => undefined);
  }

  #retryLater(error: unknown): void {
    if (this.#stopped) return;
    this.#failures++;
    this.#retry = setTimeout(
      () => {
        this.#retry = undefined;
        void this.sync();
      },
      pauseAfterFailures(this.#failures, error, this.#context.random),
    );
  }

  #setStatus(status: SyncEngineStatus): void {
    this.#status = status;
    if (!this.#stopped) this.#context.statusChanged(status);
  }
}

function phaseAfter(error: unknown): SyncPhase {
  if (!(error instanceof ApiError)) return 'error';
  if (error.kind === 'network' || error.kind === 'timeout') return 'offline';
  return error.kind === 'unauthenticated' || error.kind === 'updateRequired' ? 'blocked' : 'error';
}
