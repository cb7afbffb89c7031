import type { Reader } from '#core/db/database.ts';
import { parts } from '#core/db/tables/parts.ts';
import { readRecord } from '#core/sync/rights/may-settle.ts';

type Values = Readonly<Record<string, unknown>>;

/** The fields by which people recognise a record, the best one first, each with the server's name. */
const names = [
  ['reference', 'reference'],
  ['labelCode', 'label_code'],
  ['number', 'number'],
  ['sku', 'sku'],
  ['name', 'name'],
] as const;

/** What identifies a record for its users, such as `MNT-000042`. */
function recordLabel(row: Values | undefined, changes: Values): string | undefined {
  return names.map(([field, column]) => row?.[field] ?? changes[column]).find(isFilled);
}

/** The label of a record. One that has none of its own, such as a line of a delivery, is called like its part. */
export async function findLabel(
  read: Reader,
  row: Values | undefined,
  changes: Values,
): Promise<string | undefined> {
  const partId = partOf(row, changes);
  const part = partId && !recordLabel(row, changes) && (await readRecord(read, parts.name, partId));
  return recordLabel(row, part ? { ...changes, name: part.name } : changes);
}

/** The id of the part that a record is about. */
export function partOf(row: Values | undefined, changes: Values): string | undefined {
  return [row?.partId, changes.part_id].find(isFilled);
}

export function isFilled(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
