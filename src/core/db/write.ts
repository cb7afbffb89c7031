import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { describeValues } from './describe.ts';
import { Sql } from './sql.ts';
import { type NewRow, type PartialRow, sqlName, type Table } from './table.ts';

/** The table cannot hold these values. Nothing was written. */
export class InvalidDataError extends Error {
  override name = 'InvalidDataError';
  readonly table: string;
  readonly failures: Readonly<Record<string, string>>;

  constructor(table: Table, row: object, failures: Readonly<Record<string, string>>) {
    const lines = Object.entries(failures).map(([field, reason]) => `• ${field}: ${reason}\n`);
    super(`Sorry, ${describeValues(table, row)} cannot be used for that because: \n${lines.join('')}`);
    this.table = table.name;
    this.failures = failures;
  }
}

/** Inserts a row: `db.run(insert(cases, { … }))`. Columns that are left out take their defaults. */
export function insert<T extends Table>(table: T, row: NewRow<T>): Sql {
  refuseInvalid(table, row, true);
  const { fields, values } = storedValues(table, row);
  return new Sql(insertText(table, namesOf(table, fields)), values);
}

/** Inserts the row, or updates the one with the same key. */
export function upsert<T extends Table>(table: T, row: NewRow<T>): Sql {
  return upsertAll(table, [row])[0]!;
}

/** One `upsert` for each of many rows: `db.batch(upsertAll(parts, rows))`. */
export function upsertAll<T extends Table>(table: T, rows: readonly NewRow<T>[]): Sql[] {
  let last = '';
  let text = '';
  return rows.map((row) => {
    refuseInvalid(table, row, true);
    const { fields, values } = storedValues(table, row);
    const present = fields.join();
    if (present !== last) text = upsertText(table, namesOf(table, fields));
    last = present;
    return new Sql(text, values);
  });
}

/** Updates the given fields only: `db.run(update(cases, { note }, sql`id = ${id}`))`. */
export function update<T extends Table>(table: T, changes: PartialRow<T>, where: Sql): Sql {
  refuseInvalid(table, changes, false);
  const { fields, values } = storedValues(table, changes);
  const assignments = namesOf(table, fields).map((name) => `"${name}" = ?`);
  return new Sql(`UPDATE "${table.name}" SET ${assignments.join(', ')} WHERE ${where.text}`, [
    ...values,
    ...where.values,
  ]);
}

/** What is wrong with the values, by field: NULL in a required column or, for a new row, a missing value. */
export function checkIntegrity(table: Table, row: object, inserting = false): Record<string, string> {
  const failures: Record<string, string> = {};
  const given = row as Record<string, unknown>;
  for (const field in table.columns) {
    if (given[field] !== undefined && given[field] !== null) continue;
    const column = table.columns[field]!;
    if (column.nullable || column.kind === 'secret') continue;
    if (given[field] === null) {
      failures[field] =
        "This column is not nullable and doesn't have a default value. Null fields thus can't be inserted.";
    } else if (
      inserting &&
      column.default === undefined &&
      column.constraint !== 'PRIMARY KEY AUTOINCREMENT'
    ) {
      failures[field] = "This value was required, but isn't present";
    }
  }
  return failures;
}

/** The given fields in column order, with their values in stored form. */
function storedValues(table: Table, row: object): { fields: string[]; values: SqlValue[] } {
  const given = row as Record<string, SqlValue | LockSecretValue | undefined>;
  const fields: string[] = [];
  const values: SqlValue[] = [];
  // This runs for thousands of rows at once, so it creates no temporary objects.
  for (const field in table.columns) {
    const value = given[field];
    if (value === undefined) continue;
    fields.push(field);
    values.push(value instanceof LockSecretValue ? value.reveal() : value);
  }
  return { fields, values };
}

function namesOf({ columns }: Table, fields: readonly string[]): string[] {
  return fields.map((field) => sqlName(field, columns[field]));
}

function refuseInvalid(table: Table, row: object, inserting: boolean): void {
  const failures = checkIntegrity(table, row, inserting);
  if (Object.keys(failures).length > 0) throw new InvalidDataError(table, row, failures);
}

function insertText(table: Table, names: readonly string[]): string {
  return `INSERT INTO "${table.name}" (${quoted(names)}) VALUES (${names.map(() => '?').join(', ')})`;
}

export function upsertText(table: Table, names: readonly string[]): string {
  const key = table.key.map((field) => sqlName(field));
  const others = names.filter((name) => !key.includes(name));
  const assignments = others.map((name) => `"${name}" = excluded."${name}"`).join(', ');
  const change = assignments ? `UPDATE SET ${assignments}` : 'NOTHING';
  return `${insertText(table, names)} ON CONFLICT (${quoted(key)}) DO ${change}`;
}

function quoted(names: readonly string[]): string {
  return names.map((name) => `"${name}"`).join(', ');
}
