import { ApiError } from '#core/api/api-error.ts';
import type { Database } from '#core/db/database.ts';
import { recoverInFlight } from './outbox.ts';
import { type PullContext, pull } from './pull/pull.ts';
import { repullTables } from './pull/repull.ts';
import { type PushContext, push } from './push/push.ts';
import { topUpReferences } from './references.ts';
import { retryDelay } from './retry-delay.ts';
import { pullCursorVersion } from './sync-api.ts';
import { readState, readStateNumber, writeState } from './sync-state.ts';

export type SyncPhase = 'idle' | 'running' | 'offline' | 'blocked' | 'error';

/** What the engine is doing, or why it stopped. */
export interface SyncEngineStatus {
  readonly phase: SyncPhase;
  readonly lastError?: unknown;
  readonly lastSuccessAt?: number | undefined;
}

export interface SyncEngineContext extends PushContext, PullContext {
  readonly database: Database;
  /** Somebody is signed in, with a session that the server knows. */
  readonly canSync: () => boolean;
  /** Whether the data on this device belong to the shop that is signed in. */
  readonly ownsLocalData: () => Promise<boolean>;
  readonly statusChanged: (status: SyncEngineStatus) => void;
  /** Files and the like, once the rows are in step. Its failures are its own. */
  readonly afterSuccess?: () => Promise<unknown>;
  readonly random?: () => number;
}

/** The data on this device are another shop's. */
export class OtherShopDataError extends Error {
  override name = 'OtherShopDataError';
}

/**
 * Keeps this device and the server in step, one pass at a time: sends what was changed here, takes over what changed
 * elsewhere. A pass that fails is tried again later, each time after a longer wait.
 */
export class SyncEngine {
  readonly #context: SyncEngineContext;
  #status: SyncEngineStatus = { phase: 'idle' };
  #running: Promise<void> | undefined;
  #askedAgain = false;
  #failures = 0;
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

  /** Takes up what the last run of the app left, and syncs for the first time. */
  async start(): Promise<void> {
    const { database } = this.#context;
    await recoverInFlight(database);
    const lastSuccessAt = await readStateNumber(database, 'last_success_at');
    if (lastSuccessAt !== undefined) this.#setStatus({ ...this.#status, lastSuccessAt });
    await this.sync();
  }

  /** Syncs now, or once more after the pass that is running. Never fails: the status tells. */
  sync(): Promise<void> {
    if (this.#stopped) return Promise.resolve();
    if (this.#running !== undefined) this.#askedAgain = true;
    else {
      this.#running = this.#passes().finally(() => {
        this.#running = undefined;
      });
    }
    return this.#running;
  }

  /** Somebody asks: begins at once, and counts failures from the start again. */
  requestSync(): Promise<void> {
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.#failures = 0;
    return this.sync();
  }

  /** The server has something newer, up to this version. */
  async onNudge(latestVersion?: number): Promise<void> {
    if (this.#stopped || this.#retry !== undefined) return;
    if (latestVersion) {
      const known = pullCursorVersion(await readState(this.#context.database, 'pull_cursor'));
      if (known !== undefined && known >= latestVersion) return;
    }
    await this.sync();
  }

  /** A new session, or a new version of the app, may be let in where the last was not. */
  resetBlocked(): void {
    if (this.#status.phase === 'blocked')
      this.#setStatus({ phase: 'idle', lastSuccessAt: this.#status.lastSuccessAt });
  }

  async stop(): Promise<void> {
    this.#stopped = true;
    clearTimeout(this.#retry);
    await this.#running;
  }

  async #passes(): Promise<void> {
    do {
      this.#askedAgain = false;
      await this.#pass();
    } while (this.#askedAgain && !this.#stopped);
  }

  async #pass(): Promise<void> {
    const { canSync, clock, database, afterSuccess } = this.#context;
    if (!canSync() || this.#status.phase === 'blocked') return;
    clearTimeout(this.#retry);
    this.#retry = undefined;
    this.lastStartedAt = clock.now();
    const { lastSuccessAt } = this.#status;
    this.#setStatus({ phase: 'running', lastSuccessAt });
    try {
      await this.#exchange();
      this.#failures = 0;
      const now = clock.now();
      await writeState(database, 'last_success_at', now);
      this.#setStatus({ phase: 'idle', lastSuccessAt: now });
      afterSuccess?.().catch(() => {});
    } catch (error) {
      const phase = phaseAfter(error);
      this.#setStatus({ phase, lastError: error, lastSuccessAt });
      if (phase !== 'blocked') this.#retryLater(error);
    }
  }

  async #exchange(): Promise<void> {
    const { database, api, clock, skipped, ownsLocalData } = this.#context;
    if (!(await ownsLocalData())) throw new OtherShopDataError();
    await push(this.#context);
    await pull(this.#context);
    await repullTables({ database, api, now: clock.now, skipped });
    // Without new ranges the numbers left go on, and after them those with the device's code.
    await topUpReferences(database, api, clock.now).catch(() => {});
  }

  #retryLater(error: unknown): void {
    if (this.#stopped) return;
    this.#failures++;
    this.#retry = setTimeout(
      () => {
        this.#retry = undefined;
        void this.sync();
      },
      retryDelay(this.#failures, error, this.#context.random),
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
