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
export function recordLabel(row: Values | undefined, changes: Values): string | undefined {
  return names.map(([field, column]) => row?.[field] ?? changes[column]).find(isFilled);
}

export function isFilled(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
