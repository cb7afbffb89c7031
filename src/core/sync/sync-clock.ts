import { unhurried } from '#core/api/api-request.ts';
import { nullable, timestamp } from '#core/db/column.ts';
import type { Database, Reader, Writer } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type PartialRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { update } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { DAY } from '#core/time/durations.ts';
import { correctionOf, inRightTime, WRONG_CLOCK_MS } from './clock-change.ts';
import { type OutboxOperation, openStates } from './outbox.ts';
import { readStateNumber, writeState, writeStates } from './sync-state.ts';
import { storedFields, type WireRow } from './wire.ts';

/** How much a new measurement counts against the earlier ones. */
const SMOOTHING = 0.3;
/** No device stays without the server for that long. A clock that was so late, and shows a later time now, has been set. */
const LONG_LOST_MS = 30 * DAY;

export const syncClockProvider = service('syncClock', (ref) => new SyncClock(ref.read(deviceClockProvider)));

/** What this device last heard of the time. */
interface Heard {
  /** What was to be added to this device's clock to get the server's time. */
  readonly offset: number | undefined;
  /** The time that the server told. It has passed for certain. */
  readonly at: number;
}

/**
 * This device's time, and the time on the server's clock at the same moment.
 *
 * A computer with an empty battery starts in a year long past. Nothing is dated before the last moment that this device knows
 * of: time goes on from there until the clock is set, or the server is heard.
 */
export class SyncClock {
  readonly now: () => number;
  /** Runs on while somebody sets the device's clock. On some devices it stands still while they sleep. */
  readonly #steady: () => number;
  /** The time that the server last told, and how far the two clocks were apart then. */
  #confirmed: { readonly at: number; readonly apart: number } | undefined;
  #heard: Heard | undefined;
  /** Set while the clock shows a time that has passed already: how far it is behind, and how far from the steady one. */
  #lost: { readonly behind: number; readonly apart: number } | undefined;
  /** By how much such a clock was then put forward. Unset if it only went on until it showed a later time. */
  #jump: number | undefined;

  constructor(now: () => number, steady = () => performance.now()) {
    this.now = now;
    this.#steady = steady;
  }

  async serverNow(read: Reader): Promise<number> {
    const offset = await this.#offset(read);
    return this.now() + offset;
  }

  /** The shop's time, by which people's work is dated: that of this device, unless its clock is known to be wrong. */
  async shopNow(read: Reader): Promise<number> {
    const error = await this.error(read);
    return this.now() + error;
  }

  /** What to add to this device's clock to get the shop's time: 0 unless it is known to be wrong. */
  async error(read: Reader): Promise<number> {
    const offset = await this.#offset(read);
    return Math.abs(offset) > WRONG_CLOCK_MS ? offset : 0;
  }

  /** Whether the server has told the time since the app was opened, and nobody can have set the clock since. */
  async isConfirmed(read: Reader): Promise<boolean> {
    const { at, apart } = this.#confirmed ?? {};
    if (apart === undefined || Math.abs(this.#apart() - apart) > WRONG_CLOCK_MS) return false;
    // What was learned may have been undone with its transaction, or replaced by a backup.
    return (await readStateNumber(read, 'server_time')) === at;
  }

  #apart(): number {
    return this.now() - this.#steady();
  }

  /**
   * Learns from an answer that told the server's time. `sentAt` and `receivedAt` are this device's times just before and
   * after. One that took longer than the server gets says nothing: the device slept while it waited, or its clock was set.
   */
  async learn(write: Writer, serverTime: number, sentAt: number, receivedAt: number): Promise<void> {
    const wait = receivedAt - sentAt;
    if (wait < 0 || wait > unhurried.timeout) return;
    const sample = serverTime - Math.trunc((sentAt + receivedAt) / 2);
    await this.#offset(write);
    const wasLost = this.#lost !== undefined;
    const heard = this.#unlessSet(await readHeard(write));
    const behind = sample - (heard.offset ?? 0);
    // On a slow line, nobody knows when the server looked at its clock. Then only what can't come from the line counts.
    const isSlow = wait > WRONG_CLOCK_MS;
    const isWrong = Math.abs(behind) > WRONG_CLOCK_MS + (isSlow ? wait / 2 : 0);
    const known = heard.offset ?? (isSlow ? 0 : sample);
    const offset = isWrong ? sample : known + (isSlow ? 0 : roundHalfAway((sample - known) * SMOOTHING));
    // Forgotten here and read again later, as the transaction may still be undone.
    this.#heard = undefined;
    this.#lost = undefined;
    this.#jump = undefined;
    if (isMoment(this.now() - receivedAt)) this.#confirmed = { at: serverTime, apart: this.#apart() };
    await writeStates(write, { clock_offset_ms: offset, server_time: serverTime });
    const right = { offset: sample, behind: wasLost ? 0 : behind, now: receivedAt + sample };
    if (isWrong || wasLost) await correctWaiting(write, heard, right);
  }

  /** The `error` by what is stored now, for whoever watches it. */
  async latestError(read: Reader): Promise<number> {
    this.#heard = await readHeard(read);
    return this.error(read);
  }

  /**
   * Looks whether somebody has set the clock. If it had lost the time before, what was done until then is dated by what is known
   * now.
   */
  async noticeChange(database: Database): Promise<void> {
    const heard = await readHeard(database);
    const offset = await this.#offset(database);
    const jump = this.#jump;
    const isSet = this.#unlessSet(heard) !== heard;
    if (jump === undefined && !isSet) return;
    await database.transaction(async (tx) => {
      const right = { offset: offset + (jump ?? 0), behind: 0, now: this.now() + offset };
      if (jump !== undefined) await correctWaiting(tx, heard, right);
      if (isSet) await writeState(tx, 'clock_offset_ms', 0);
    });
    this.#heard = undefined;
    this.#jump = undefined;
  }

  async #offset(read: Reader): Promise<number> {
    this.#heard ??= await readHeard(read);
    const { offset = 0, at } = this.#unlessSet(this.#heard);
    const shown = this.now();
    const isPast = (behind: number) => shown + offset + behind < at - WRONG_CLOCK_MS;
    if (!isPast(0)) {
      const jump = this.#lost ? this.#apart() - this.#lost.apart : 0;
      if (Math.abs(jump) > WRONG_CLOCK_MS) this.#jump = jump;
      this.#lost = undefined;
      return offset;
    }
    let { behind } = this.#lost ?? { behind: 0 };
    if (isPast(behind)) behind = (await lastMoment(read, at)) - shown - offset;
    this.#lost = { behind, apart: this.#apart() };
    return offset + behind;
  }

  /** The difference that was heard, or none if somebody has set the clock right since. */
  #unlessSet(heard: Heard): Heard {
    const { offset = 0, at } = heard;
    const shown = this.now();
    const isSet = shown >= at && (shown + offset < at - WRONG_CLOCK_MS || offset > LONG_LOST_MS);
    return isSet && Math.abs(offset) > WRONG_CLOCK_MS ? { offset: 0, at } : heard;
  }
}

async function readHeard(read: Reader): Promise<Heard> {
  const [offset, at = 0] = await Promise.all([
    readStateNumber(read, 'clock_offset_ms'),
    readStateNumber(read, 'server_time'),
  ]);
  return { offset, at };
}

/** When the server last told the time, or when something was done here since. */
async function lastMoment(read: Reader, heardAt: number): Promise<number> {
  const newest = sql`SELECT max(client_ts) AS made_at FROM ${outboxOps} WHERE state IN ${openStates}`;
  const { madeAt } = (await read.first(newest, { madeAt: nullable(timestamp()) })) ?? { madeAt: null };
  return Math.max(heardAt, madeAt ?? 0);
}

/**
 * Corrects the times of waiting operations, and of their rows here, which were dated by the wrong clock. Operations out of a
 * backup keep theirs: they were dated by another device's clock.
 */
async function correctWaiting(
  write: Writer,
  { offset: known = 0, at: since }: Heard,
  { offset, behind, now }: { readonly offset: number; readonly behind: number; readonly now: number },
): Promise<void> {
  const restored = (await readStateNumber(write, 'restored_seq')) ?? 0;
  const waiting = await write.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${openStates} AND seq > ${restored} ORDER BY seq`,
    outboxOps,
  );
  const hadLostTime = ({ createdAt, clientTs }: OutboxOperation) =>
    createdAt + known < since - WRONG_CLOCK_MS && clientTs >= since;
  const sameStart = sinceLastStart(waiting, hadLostTime, now - offset);
  await write.batch(
    waiting.flatMap((operation) => {
      const { clientTs, createdAt, updatedAt, state, attempts } = operation;
      if (!hadLostTime(operation)) {
        return corrected(operation, correctionOf(clientTs, { behind, since, now }));
      }
      // What was changed again before it was ever sent counts from then.
      const madeAt = state === 'pending' && attempts === 0 ? updatedAt : createdAt;
      const right = Math.min(madeAt + offset, now);
      return sameStart.has(operation) && right >= since ? corrected(operation, right - clientTs) : [];
    }),
  );
}

/**
 * The operations that were made since the clock last began in the past. With an empty battery it does so each morning, and
 * nobody knows for how long the computer was off in between. So earlier work keeps the time by which it was dated.
 */
function sinceLastStart(
  operations: readonly OutboxOperation[],
  hadLostTime: (operation: OutboxOperation) => boolean,
  shownNow: number,
): ReadonlySet<OutboxOperation> {
  const found = new Set<OutboxOperation>();
  let shown = shownNow + WRONG_CLOCK_MS;
  for (const operation of operations.toReversed()) {
    const isLost = hadLostTime(operation);
    if (!isLost && found.size === 0) continue;
    if (!isLost || operation.createdAt > shown) break;
    found.add(operation);
    shown = operation.createdAt;
  }
  return found;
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

/** Whether so little time has passed that the device can't have slept, nor its clock have been set. */
function isMoment(duration: number): boolean {
  return duration >= 0 && duration <= WRONG_CLOCK_MS;
}

function roundHalfAway(value: number): number {
  return Math.sign(value) * Math.round(Math.abs(value));
}
