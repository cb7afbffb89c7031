import { sameValue, ValueObject } from '#core/data/same-value.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { type Columns, sqlName, type Table } from './table.ts';

/** A piece of SQL with its values. Text from outside is only ever passed as a value. */
export class Sql extends ValueObject {
  readonly text: string;
  readonly values: readonly SqlValue[];

  constructor(text: string, values: readonly SqlValue[] = []) {
    super();
    this.text = text;
    this.values = values;
  }

  sameAs(other: Sql): boolean {
    return this.text === other.text && sameValue(this.values, other.values);
  }
}

type Part = SqlValue | readonly SqlValue[] | Sql | Table;

/**
 * Writes SQL. Values are bound, a list becomes `(?, ?, …)`, fragments are inserted, and a table stands for its name.
 *
 *     const open = sql`status NOT IN ${closedStatuses}`;
 *     sql`SELECT * FROM ${cases} WHERE customer_id = ${id} AND ${open}`
 */
export function sql(strings: TemplateStringsArray, ...parts: readonly Part[]): Sql {
  let text = strings[0] ?? '';
  const values: SqlValue[] = [];
  parts.forEach((part, index) => {
    // A limit that stands in the text lets SQLite plan for so few rows: ten times as fast as one that it learns later.
    const isLimit = Number.isInteger(part) && /\bLIMIT $/.test(strings[index]!);
    const piece = isLimit ? new Sql(String(part)) : pieceOf(part);
    text += piece.text + strings[index + 1];
    values.push(...piece.values);
  });
  return new Sql(text, values);
}

/** Fragments one after another: `joined(conditions, ' AND ')`. */
export function joined(fragments: readonly Sql[], separator: ' AND ' | ' OR ' | ' UNION ' | ', '): Sql {
  return new Sql(
    fragments.map(({ text }) => text).join(separator),
    fragments.flatMap(({ values }) => values),
  );
}

/** Joins conditions with AND. Without any it is always true. Conditions may be `undefined`: `every(live, search && sql`…`)`. */
export function every(...conditions: readonly (Sql | undefined | false | '')[]): Sql {
  const given = conditions.filter((condition): condition is Sql => condition instanceof Sql);
  return given.length
    ? joined(
        given.map((condition) => sql`(${condition})`),
        ' AND ',
      )
    : sql`1`;
}

/** The columns of a joined table by their own names: `c."id", c."reference"`. See `pick`. */
export function namesOf(columns: Columns, alias: string): Sql {
  const names = Object.entries(columns).map(([field, column]) => `${alias}."${sqlName(field, column)}"`);
  return new Sql(names.join(', '));
}

/** All columns of a joined table, named so that `Shape` can assign them to a field. */
export function columnsOf(table: Table, alias: string): Sql {
  const columns = Object.entries(table.columns).map(([field, column]) => sqlName(field, column));
  return new Sql(columns.map((name) => `${alias}."${name}" AS "${alias}.${name}"`).join(', '));
}

function pieceOf(part: Part): Sql {
  if (part instanceof Sql) return part;
  // `x = 1 OR y IN ()` would read the whole table.
  if (Array.isArray(part) && part.length === 0) return new Sql('(SELECT NULL WHERE 0)');
  if (Array.isArray(part)) return new Sql(`(${part.map(() => '?').join(', ')})`, part);
  if (typeof part === 'object' && part !== null && 'columns' in part) return new Sql(`"${part.name}"`);
  return new Sql('?', [part as SqlValue]);
}
