import type { Reader, Writer } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type PartialRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { update } from '#core/db/write.ts';
import { type ClockChange, correctionOf, inRightTime, WRONG_CLOCK_MS } from './clock-change.ts';
import { type OutboxOperation, openStates } from './outbox.ts';
import { readStateNumber, writeStates } from './sync-state.ts';
import { storedFields, type WireRow } from './wire.ts';

/** How much a new measurement counts against the earlier ones. */
const SMOOTHING = 0.3;

/** This device's time, and the time on the server's clock at the same moment. */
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

  /** The shop's time, by which people's work is dated: that of this device, unless its clock is known to be wrong. */
  async shopNow(read: Reader): Promise<number> {
    const serverNow = await this.serverNow(read);
    return Math.abs(this.#offset ?? 0) > WRONG_CLOCK_MS ? serverNow : this.now();
  }

  /**
   * Learns from an answer that told the server's time. `sentAt` and `receivedAt` are this device's times just before and
   * after.
   */
  async learn(write: Writer, serverTime: number, sentAt: number, receivedAt: number): Promise<void> {
    const sample = serverTime - Math.trunc((sentAt + receivedAt) / 2);
    const known = await readStateNumber(write, 'clock_offset_ms');
    const behind = sample - (known ?? 0);
    const isWrong = Math.abs(behind) > WRONG_CLOCK_MS;
    const offset = known === undefined || isWrong ? sample : known + roundHalfAway(behind * SMOOTHING);
    const since = isWrong ? await readStateNumber(write, 'server_time') : undefined;
    // Forgotten here and read again later, as the transaction may still be undone.
    this.#offset = undefined;
    await writeStates(write, { clock_offset_ms: offset, server_time: serverTime });
    if (isWrong) await correctWaiting(write, { behind, since, now: receivedAt + sample });
  }
}

/**
 * Corrects the times of waiting operations, and of their rows here, which were dated by the wrong clock. Operations out of a
 * backup keep theirs: they were dated by another device's clock.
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
  const wrong = storedFields(table, said);
  const shown = Object.entries(storedFields(table, Object.fromEntries(times)));
  // A later operation may have changed the row again.
  const isShown = (field: string) => sql`${new Sql(sqlName(field, table.columns[field]))} = ${wrong[field]!}`;
  return [
    operation,
    ...shown.map(([field, time]) =>
      update(
        table,
        { [field]: time } as PartialRow<SyncedTable>,
        sql`id = ${entityId} AND ${isShown(field)}`,
      ),
    ),
  ];
}

function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value));
}
