import { asObject, required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { integer, nullable, string } from '#core/db/column.ts';
import type { Reader, Transaction, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import { insert, update } from '#core/db/write.ts';
import { type ReferenceSequence, referenceSequences } from '#core/sync/reference-numbers.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { referenceRanges } from '../store/server-tables.ts';
import { type Numbering, numbered } from './numbered-tables.ts';

type Holder = Pick<Member, 'tenantId' | 'deviceId'>;

const PADDING = 6;

/** Reserves the next document numbers for a device, so that it can use them without a connection. */
export async function reserveRange(
  tx: Transaction,
  { tenantId, deviceId }: Holder,
  sequence: string,
  now: number,
  count = 100,
) {
  const numbering = numbered.find((one) => one.sequence === sequence);
  if (!numbering) throw new Refusal(422, 'validation_failed', { detail: 'sequence: unknown' });
  const prefix = referenceSequences[numbering.sequence];
  const rangeStart = (await lastReserved(tx, tenantId, sequence)) + 1;
  const range = { id: newId(now), rangeStart, rangeEnd: rangeStart + count - 1 };
  await tx.run(insert(referenceRanges, { ...range, tenantId, deviceId, sequence, reservedAt: now }));
  const device = await tx.first(sql`SELECT * FROM ${devices} WHERE id = ${deviceId}`, devices);
  const deviceCode = device?.deviceCode ?? '00';
  return {
    reservation_id: range.id,
    sequence,
    prefix,
    device_code: deviceCode,
    device_last: await lastAfter(tx, tenantId, numbering, `${prefix}-${deviceCode}-`),
    padding: PADDING,
    range_start: range.rangeStart,
    range_end: range.rangeEnd,
  };
}

/** The last number with this beginning, which a device gives out by itself if it has no range. */
async function lastAfter(
  read: Reader,
  tenantId: string,
  { table, column }: Numbering,
  beginning: string,
): Promise<number> {
  const last = await read.first(
    sql`SELECT max(${column}) AS number FROM ${table}
        WHERE ${column} BETWEEN ${beginning} AND ${`${beginning}~`} AND tenant_id = ${tenantId}`,
    { number: nullable(string()) },
  );
  return Number.parseInt(last?.number?.slice(beginning.length) ?? '', 10) || 0;
}

/**
 * Whether a new document may have this number. It must not be one that the server will still reserve for some device.
 * Numbers in another form are free, because devices without a range use their own code in them.
 */
export async function isSetAside(
  read: Reader,
  tenantId: string,
  sequence: ReferenceSequence,
  number: string,
): Promise<boolean> {
  const [prefix, digits = '', ...more] = number.split('-');
  if (prefix !== referenceSequences[sequence] || digits.length < PADDING || more.length > 0) return true;
  const last = await lastReserved(read, tenantId, sequence);
  // Nothing has been reserved yet. Devices skip numbers that are already in use.
  return last === 0 || Number(digits) <= last;
}

async function lastReserved(read: Reader, tenantId: string, sequence: string): Promise<number> {
  const last = await read.first(
    sql`SELECT coalesce(max(range_end), 0) AS number FROM ${referenceRanges}
        WHERE tenant_id = ${tenantId} AND sequence = ${sequence}`,
    { number: integer() },
  );
  return last!.number;
}

/** Stores how many of its reserved numbers a device has used, as it reports. */
export async function noteUsage(
  write: Writer,
  { tenantId, deviceId }: Holder,
  reports: readonly unknown[],
): Promise<void> {
  const updates = reports.map(asObject).map((report) => {
    const id = required(report, 'reservation_id', 'text');
    const usedUpTo = required(report, 'used_up_to', 'number');
    const own = sql`id = ${id} AND tenant_id = ${tenantId} AND device_id = ${deviceId}`;
    return update(referenceRanges, { usedUpTo }, own);
  });
  await write.batch(updates);
}
