import type { Database, Reader, Transaction, Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { devices } from '#core/db/tables/devices.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { reservedReferences } from '#core/db/tables/reserved-references.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert } from '#core/db/write.ts';
import { DAY, MINUTE } from '#core/time/durations.ts';
import type { SyncApi } from './sync-api.ts';
import type { ReservationUsage } from './sync-messages.ts';
import { readStateNumber, writeState, writeStates } from './sync-state.ts';
import type { SyncTransaction } from './sync-writer.ts';

/** The documents that carry a number, with the prefix used until the server names another. */
export const referenceSequences = {
  case_reference: 'MNT',
  payment_number: 'PAY',
  sale: 'VTE',
  used_device: 'OCC',
  quote: 'DEV',
} as const;

export type ReferenceSequence = keyof typeof referenceSequences;

/** With fewer numbers left than this, the device reserves another range. */
const FEW_NUMBERS = 15;
const MOST_OPEN_RANGES = 3;

/**
 * The next number of a document, such as `MNT-000101`, out of the ranges that the server reserved for this device.
 * Without a range it carries the device's code: `PAY-07-000001`.
 */
export async function nextReference(tx: SyncTransaction, sequence: ReferenceSequence): Promise<string> {
  for (;;) {
    const next = (await fromRange(tx, sequence)) ?? { number: await withoutRange(tx, sequence), since: 0 };
    // After a backup was restored, the counters may be older than the numbers in use.
    const [taken] = await Promise.all([isTaken(tx, sequence, next), next.counted && tx.run(next.counted)]);
    if (!taken) return next.number;
  }
}

interface NextNumber {
  readonly number: string;
  /** No document can have had it before this time. */
  readonly since: number;
  /** Leaves the number out of its range. */
  readonly counted?: Sql;
}

async function fromRange(tx: Transaction, sequence: ReferenceSequence): Promise<NextNumber | undefined> {
  const range = await tx.first(
    sql`SELECT * FROM ${reservedReferences} WHERE sequence_key = ${sequence} AND next_value <= range_end
        ORDER BY range_start LIMIT 1`,
    reservedReferences,
  );
  if (!range) return undefined;
  const number = `${range.prefix}-${padded(range.nextValue, range.padding)}`;
  const counted = sql`UPDATE ${reservedReferences} SET next_value = ${range.nextValue + 1}
    WHERE reservation_id = ${range.reservationId}`;
  // The clock may have been corrected since.
  return { number, since: range.reservedAt - DAY, counted };
}

async function withoutRange(tx: SyncTransaction, sequence: ReferenceSequence): Promise<string> {
  const latest = await tx.first(
    sql`SELECT * FROM ${reservedReferences} WHERE sequence_key = ${sequence} ORDER BY reserved_at DESC LIMIT 1`,
    reservedReferences,
  );
  const device = latest ?? (await tx.first(sql`SELECT * FROM ${devices} WHERE id = ${tx.deviceId}`, devices));
  const count = (await countOf(tx, sequence)) + 1;
  await writeState(tx, `device_seq.${sequence}`, count);
  const prefix = latest?.prefix ?? referenceSequences[sequence];
  return `${prefix}-${device?.deviceCode ?? tx.deviceCode ?? '00'}-${padded(count, latest?.padding ?? 6)}`;
}

type Counts = Readonly<Record<ReferenceSequence, number>>;

/** How many numbers this device has given out without a range. */
export async function countsWithoutRange(read: Reader): Promise<Counts> {
  const sequences = Object.keys(referenceSequences) as ReferenceSequence[];
  const counts = sequences.map(async (sequence) => [sequence, await countOf(read, sequence)] as const);
  return Object.fromEntries(await Promise.all(counts)) as Counts;
}

async function countOf(read: Reader, sequence: ReferenceSequence): Promise<number> {
  return (await readStateNumber(read, `device_seq.${sequence}`)) ?? 0;
}

/** More than a device gives out without a range between its last backup and its loss, beside one a minute. */
const LOST_NUMBERS = 1000;

/**
 * After a backup was restored, nobody knows which numbers the lost device has given out since. They stand on papers, so none of
 * them may be given out again. `before` is what this device had counted before the restore. The older the backup, the more are
 * left out: whoever restores it a second time had given out numbers after the first.
 */
export async function skipLostNumbers(tx: Transaction, before: Counts, backupAge: number): Promise<void> {
  const restored = await countsWithoutRange(tx);
  const lost = LOST_NUMBERS + Math.max(0, Math.ceil(backupAge / MINUTE));
  const counts = Object.entries(before).map(([sequence, count]) => [
    `device_seq.${sequence}`,
    Math.max(count, restored[sequence as ReferenceSequence]) + lost,
  ]);
  await writeStates(tx, Object.fromEntries(counts));
}

async function isTaken(
  tx: Transaction,
  sequence: ReferenceSequence,
  { number, since }: NextNumber,
): Promise<boolean> {
  const found = {
    case_reference: sql`SELECT 1 FROM ${cases} WHERE reference = ${number}`,
    // Their numbers have no index, but their times have.
    payment_number: sql`SELECT 1 FROM ${payments} WHERE number = ${number} AND created_at >= ${since}`,
    sale: sql`SELECT 1 FROM ${sales} WHERE number = ${number}`,
    used_device: sql`SELECT 1 FROM ${usedDevices} WHERE reference = ${number}`,
    quote: sql`SELECT 1 FROM ${quotes} WHERE number = ${number}`,
  }[sequence];
  return (await tx.all(found, {})).length > 0;
}

/** Reserves further ranges before the present ones run out. */
export async function topUpReferences(database: Database, api: SyncApi, now: () => number): Promise<void> {
  for (const sequence of Object.keys(referenceSequences) as ReferenceSequence[]) {
    const ranges = await database.all(
      sql`SELECT * FROM ${reservedReferences} WHERE sequence_key = ${sequence}`,
      reservedReferences,
    );
    const left = ranges.reduce(
      (sum, { nextValue, rangeEnd }) => sum + Math.max(0, rangeEnd - nextValue + 1),
      0,
    );
    const open = ranges.filter(({ reportedUpTo, rangeEnd }) => reportedUpTo !== rangeEnd).length;
    if (left >= FEW_NUMBERS || open >= MOST_OPEN_RANGES) continue;
    const { sequence: sequenceKey, deviceLast, ...range } = await api.reserveReferences(sequence);
    const unused = { sequenceKey, nextValue: range.rangeStart, reservedAt: now() };
    const row = insert(reservedReferences, { ...range, ...unused });
    // A range that is here already must not start again: its numbers are in use.
    await database.run(sql`${row} ON CONFLICT (reservation_id) DO NOTHING`);
    // A device whose data was erased has forgotten how far it had counted.
    await database.transaction(async (tx) => {
      const last = Math.max(deviceLast, await countOf(tx, sequence));
      await writeState(tx, `device_seq.${sequence}`, last);
    });
  }
}

/** How far each range has been used since the last report. */
export async function usageToReport(database: Database): Promise<ReservationUsage[]> {
  const ranges = await database.all(
    sql`SELECT * FROM ${reservedReferences} ORDER BY reserved_at`,
    reservedReferences,
  );
  return ranges.flatMap(({ reservationId, rangeStart, rangeEnd, nextValue, reportedUpTo }) => {
    const used = Math.min(rangeEnd, nextValue - 1);
    return used > (reportedUpTo ?? rangeStart - 1)
      ? [{ reservation_id: reservationId, used_up_to: used }]
      : [];
  });
}

export async function markReported(write: Writer, usage: readonly ReservationUsage[]): Promise<void> {
  await write.batch(
    usage.map(
      ({ reservation_id, used_up_to }) =>
        sql`UPDATE ${reservedReferences} SET reported_up_to = ${used_up_to} WHERE reservation_id = ${reservation_id}`,
    ),
  );
}

function padded(value: number, digits: number): string {
  return String(value).padStart(digits, '0');
}
