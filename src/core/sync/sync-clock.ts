import type { Reader, Writer } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { PartialRow, SyncedTable } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { update } from '#core/db/write.ts';
import { type ClockChange, correctionOf, inRightTime, WRONG_CLOCK_MS } from './clock-change.ts';
import { type OutboxOperation, openStates } from './outbox.ts';
import { readStateNumber, writeStates } from './sync-state.ts';
import { storedFields, type WireRow } from './wire.ts';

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

  /** The shop's time, by which people's work is dated: this device's own, unless that is known to be wrong. */
  async shopNow(read: Reader): Promise<number> {
    const serverNow = await this.serverNow(read);
    return Math.abs(this.#offset ?? 0) > WRONG_CLOCK_MS ? serverNow : this.now();
  }

  /** Learns from an answer that told the server's time; device times are from just before the request and just after. */
  async learn(write: Writer, serverTime: number, sentAt: number, receivedAt: number): Promise<void> {
    const sample = serverTime - Math.trunc((sentAt + receivedAt) / 2);
    const known = await readStateNumber(write, 'clock_offset_ms');
    const behind = sample - (known ?? 0);
    const isWrong = Math.abs(behind) > WRONG_CLOCK_MS;
    const offset = known === undefined || isWrong ? sample : known + roundHalfAway(behind * SMOOTHING);
    const since = isWrong ? await readStateNumber(write, 'server_time') : undefined;
    // Read again when it is needed: the transaction that learns it may yet be undone.
    this.#offset = undefined;
    await writeStates(write, { clock_offset_ms: offset, server_time: serverTime });
    if (isWrong) await correctWaiting(write, { behind, since, now: receivedAt + sample });
  }
}

/**
 * What waits, and shows here as it will be sent, was dated by the wrong clock too. What came with a backup was not: the other
 * device had a clock of its own.
 */
async function correctWaiting(write: Writer, change: ClockChange): Promise<void> {
  const restored = (await readStateNumber(write, 'restored_seq')) ?? 0;
  const waiting = await write.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${openStates} AND seq > ${restored} ORDER BY seq`,
    outboxOps,
  );
  await write.batch(
    waiting.flatMap((operation) => corrected(operation, correctionOf(operation.clientTs, change))),
  );
}

function corrected({ seq, entity, entityId, clientTs, changes }: OutboxOperation, correction: number): Sql[] {
  const said = JSON.parse(changes) as WireRow;
  const right = inRightTime(entity, said, correction);
  const values = { clientTs: clientTs + correction, changes: JSON.stringify(right) };
  const operation = update(outboxOps, values, sql`seq = ${seq}`);
  const times = Object.entries(right).filter(([name, value]) => value !== said[name]);
  const table = syncedTableNamed(entity);
  if (!table || times.length === 0) return [operation];
  const shown = storedFields(table, Object.fromEntries(times)) as PartialRow<SyncedTable>;
  return [operation, update(table, shown, sql`id = ${entityId}`)];
}

function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value));
}
