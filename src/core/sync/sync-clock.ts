import type { Reader, Writer } from '#core/db/database.ts';
import { readStateNumber, writeState } from './sync-state.ts';

/** How much a new answer counts against what was learned before. */
const SMOOTHING = 0.3;

/** This device's time, and what the server's clock shows at the same moment. */
export class SyncClock {
  readonly now: () => number;
  #offset: number | undefined;

  constructor(now: () => number) {
    this.now = now;
  }

  async serverNow(read: Reader): Promise<number> {
    this.#offset ??= (await readStateNumber(read, 'clock_offset_ms')) ?? 0;
    return this.now() + this.#offset;
  }

  /** Learns from an answer that told the server's time; device times are from just before the request and just after. */
  async learn(write: Writer, serverTime: number, sentAt: number, receivedAt: number): Promise<void> {
    const sample = serverTime - Math.trunc((sentAt + receivedAt) / 2);
    const known = await readStateNumber(write, 'clock_offset_ms');
    this.#offset = known === undefined ? sample : known + roundHalfAway((sample - known) * SMOOTHING);
    await writeState(write, 'clock_offset_ms', this.#offset);
  }
}

function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value));
}
