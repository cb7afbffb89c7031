import { ApiError } from '#core/api/api-error.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { recoverInFlight } from './outbox.ts';
import { meetServer, type PullContext, pull } from './pull/pull.ts';
import { repullTables } from './pull/repull.ts';
import { type PushContext, push } from './push/push.ts';
import { topUpReferences } from './references.ts';
import { retryDelay } from './retry-delay.ts';
import { OtherShopDataError, shopDatabase } from './shop-database.ts';
import { pullCursorVersion } from './sync-api.ts';
import { readState, readStateNumber, writeState } from './sync-state.ts';

/** A server that is there has answered by then. */
const LONGEST_DOUBT_MS = 10_000;

export type SyncPhase = 'idle' | 'running' | 'offline' | 'blocked' | 'error';

/** What the engine is doing, or why it stopped. */
export interface SyncEngineStatus {
  readonly phase: SyncPhase;
  /** How the last pass failed. It stands while another one tries: only a success shows that the server is back. */
  readonly lastFailure?: SyncPhase | undefined;
  readonly lastError?: unknown;
  readonly lastSuccessAt?: number | undefined;
}

export interface SyncEngineContext extends PushContext, PullContext {
  readonly database: Database;
  /** The shop that somebody is signed in to, with a session that the server knows. */
  readonly shopId: () => string | undefined;
  /** Whether the data on this device belong to the shop that is signed in. Fails where that cannot be told. */
  readonly ownsLocalData: () => Promise<boolean>;
  readonly statusChanged: (status: SyncEngineStatus) => void;
  /** Files and the like, once the rows are in step. Its failures are its own; it can ask for another pass. */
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
  /** The data that passes work on; another object once they are others. */
  #given = {};
  #asked = false;
  #failures = 0;
  /** Counts the sessions, so that a refusal that came late is not held against the next one. */
  #chances = 0;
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

  /** Syncs for the first time since the app was opened. */
  async start(): Promise<void> {
    this.#setStatus({ ...this.#status, lastSuccessAt: await this.#lastSuccess() });
    await this.sync();
  }

  /** Syncs now, or once more after the pass that is running. Never fails: the status tells. */
  sync(): Promise<void> {
    if (this.#stopped) return Promise.resolve();
    this.#asked = true;
    this.#running ??= this.#passes();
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

  /** The server seems to be gone. A pass takes minutes to be sure, and nobody should read “synced” until then. */
  async onSilence(): Promise<void> {
    const isLate = setTimeout(
      () => this.#setStatus({ ...this.#status, lastFailure: 'offline' }),
      LONGEST_DOUBT_MS,
    );
    await this.sync();
    clearTimeout(isLate);
  }

  /** A new session, or a new version of the app, may be let in where the last was not. */
  resetBlocked(): void {
    this.#chances++;
    if (this.#status.phase === 'blocked')
      this.#setStatus({ phase: 'idle', lastSuccessAt: this.#status.lastSuccessAt });
  }

  /** Does something to the local data that no pass may meet half done. */
  async between(work: () => Promise<void>): Promise<void> {
    while (this.#running !== undefined) await this.#running;
    const done = work();
    this.#running = done.catch(() => {}).then(() => this.#passes());
    await done;
  }

  /**
   * Puts other data in place of those that the running pass works on, without waiting for its end: whatever that still gets is
   * not written. The next pass goes on from what is there then.
   */
  async instead(work: () => Promise<void>): Promise<void> {
    const given = {};
    this.#given = given;
    this.#asked = true;
    const done = work();
    // Such work may hold more of its kind, after which passes have begun already.
    this.#running = done.catch(() => {}).then(() => (given === this.#given ? this.#passes() : undefined));
    await done;
  }

  async stop(): Promise<void> {
    this.#stopped = true;
    clearTimeout(this.#retry);
    await this.#running;
  }

  /** Whoever asks until the very end is heard: nothing comes between the last look and the end. */
  async #passes(): Promise<void> {
    const given = this.#given;
    try {
      while (this.#asked && !this.#stopped && given === this.#given) {
        this.#asked = false;
        await this.#pass(() => given !== this.#given);
      }
    } finally {
      if (given === this.#given) this.#running = undefined;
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
    const chance = this.#chances;
    const lastSuccessAt = await this.#lastSuccess();
    this.#setStatus({ phase: 'running', lastFailure: this.#status.lastFailure, lastSuccessAt });
    try {
      await this.#exchange(database, isGivenUp);
      this.#failures = 0;
      const now = clock.now();
      await writeState(database, 'last_success_at', now);
      this.#setStatus({ phase: 'idle', lastSuccessAt: now });
      afterSuccess?.(() => void this.sync()).catch(() => {});
    } catch (error) {
      if (isGivenUp()) return;
      if (error instanceof ApiError && error.kind === 'cancelled') {
        // Somebody else has taken over the device: nothing went wrong.
        this.#setStatus({ phase: 'idle', lastFailure: this.#status.lastFailure, lastSuccessAt });
        return this.#retryLater(error);
      }
      const isLate = chance !== this.#chances;
      const phase = isLate ? 'error' : phaseAfter(error);
      this.#setStatus({ phase, lastFailure: phase, lastError: error, lastSuccessAt });
      if (phase !== 'blocked') this.#retryLater(error);
    }
  }

  async #exchange(database: Database, isOver: () => boolean): Promise<void> {
    const context = { ...this.#context, database, isOver };
    const { api, clock, skipped, ownsLocalData } = context;
    if (!(await ownsLocalData())) throw new OtherShopDataError();
    // Whatever was on its way when the app or the last pass ended.
    await recoverInFlight(database);
    // What came with a backup is dated by the right time, which this device has yet to hear.
    if (!(await knowsTime(database))) await meetServer(context);
    const failure = await push(context).catch((error: unknown) => {
      // A server that stumbles over what it gets can still tell what the others did.
      if (error instanceof ApiError && error.kind === 'server') return error;
      throw error;
    });
    await pull(context);
    await repullTables({ database, api, now: clock.now, skipped });
    // Without new ranges the numbers left go on, and after them those with the device's code.
    await topUpReferences(database, api, clock.now).catch(() => {});
    if (failure) throw failure;
  }

  /** Asked anew each time, as the data may be another shop's by now. */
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
      retryDelay(this.#failures, error, this.#context.random),
    );
  }

  #setStatus(status: SyncEngineStatus): void {
    this.#status = status;
    if (!this.#stopped) this.#context.statusChanged(status);
  }
}

async function knowsTime(read: Reader): Promise<boolean> {
  const isRestored = (await readStateNumber(read, 'restored_seq')) !== undefined;
  return !isRestored || (await readStateNumber(read, 'clock_offset_ms')) !== undefined;
}

function phaseAfter(error: unknown): SyncPhase {
  if (!(error instanceof ApiError)) return 'error';
  if (error.kind === 'network' || error.kind === 'timeout') return 'offline';
  return error.kind === 'unauthenticated' || error.kind === 'updateRequired' ? 'blocked' : 'error';
}
