import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { openStates } from './outbox.ts';
import { readStateNumber, writeState } from './sync-state.ts';

/** How much a new answer counts against what was learned before. */
const SMOOTHING = 0.3;
/** A larger difference is no matter of how long a message took: the clock is wrong, or was set. */
export const WRONG_CLOCK_MS = 10_000;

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
    const difference = sample - (known ?? 0);
    const isWrong = Math.abs(difference) > WRONG_CLOCK_MS;
    const offset = known === undefined || isWrong ? sample : known + roundHalfAway(difference * SMOOTHING);
    // Read again when it is needed: the transaction that learns it may yet be undone.
    this.#offset = undefined;
    await writeState(write, 'clock_offset_ms', offset);
    if (!isWrong) return;
    // What waits was made by the wrong clock too, unless it came with a backup, from a device that knew the time.
    const lastOfAnother = known === undefined ? await readStateNumber(write, 'restored_seq') : undefined;
    await write.run(
      sql`UPDATE ${outboxOps} SET client_ts = client_ts + ${difference}
          WHERE state IN ${openStates} AND seq > ${lastOfAnother ?? 0}`,
    );
  }
}

function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value));
}
