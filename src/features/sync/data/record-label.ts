type Values = Readonly<Record<string, unknown>>;

/** What people know a record by, the best first, as a field of its row and as the server is told. */
const names = [
  ['reference', 'reference'],
  ['labelCode', 'label_code'],
  ['number', 'number'],
  ['sku', 'sku'],
  ['name', 'name'],
] as const;

/** `MNT-000042`, or whatever else tells one record of its kind from the others. */
export function recordLabel(row: Values | undefined, changes: Values): string | undefined {
  return names.map(([field, column]) => row?.[field] ?? changes[column]).find(isFilled);
}

export function isFilled(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
