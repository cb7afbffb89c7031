import type { Reader } from './database.ts';
import { sampleColumnsOf, sampleRows } from './sample-rows.ts';
import { syncedTableNamed } from './schema.ts';
import { Sql } from './sql.ts';
import type { Table } from './table.ts';

const readers = new WeakSet<Reader>();

/**
 * Reads as if the sample data of a new shop did not exist. All figures are read this way, so that no query has to leave it
 * out.
 *
 *     countRows(withoutSample(read), sql`${customers}`)
 */
export function withoutSample(read: Reader): Reader {
  if (readers.has(read)) return read;
  const real: Reader = {
    all: (query, shape) => read.all(ofRealRows(query), shape),
    first: (query, shape) => read.first(ofRealRows(query), shape),
  };
  readers.add(real);
  return real;
}

/** With `main.` a table's name means all its rows, even where the query redefines that name. */
const whole = (text: string) => text.replaceAll(/"\w+"/g, 'main.$&');
const sample = `sample AS MATERIALIZED (${whole(sampleRows.text)})`;

/** Redefines each table that a query names, so that it contains only real rows. */
function ofRealRows({ text, values }: Sql): Sql {
  const named = new Set(Array.from(text.matchAll(/"(\w+)"/g), ([, name]) => name!));
  const real = [...named].flatMap((name) => {
    const table = syncedTableNamed(name);
    return table ? `"${name}" AS NOT MATERIALIZED (SELECT * FROM main."${name}" WHERE ${isReal(table)})` : [];
  });
  const [start, recursive = ''] = /^\s*WITH\s(RECURSIVE\s)?/.exec(text) ?? [];
  const defined = `WITH ${recursive}${[sample, ...real].join(', ')}`;
  return new Sql(start ? `${defined}, ${text.slice(start.length)}` : `${defined} ${text}`, values);
}

function isReal(table: Table): string {
  // Repairs have a column for it.
  if ('isDemo' in table.columns) return 'is_demo = 0';
  const conditions = sampleColumnsOf(table).map(
    ({ text: id }) => `(${id} IS NULL OR ${id} NOT IN (SELECT id FROM sample))`,
  );
  return conditions.join(' AND ');
}
