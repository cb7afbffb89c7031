import { type Sql, sql } from '#core/db/sql.ts';

/** A repair's number as people read it. Each time that the repair comes back adds to it: `ATL-000123-R2`. */
export function shownReference(reference: string, cycle: number): string {
  return cycle < 2 ? reference : `${reference}-R${cycle - 1}`;
}

/** The same for a repair `c` in a query: ``sql`SELECT ${shownReferenceIn(sql`c.current_cycle`)} AS reference …` ``. */
export function shownReferenceIn(cycle: Sql): Sql {
  return sql`c.reference || coalesce('-R' || nullif(${cycle} - 1, 0), '')`;
}
