import { uuid } from '#core/db/column.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

/** Calculates figures when the rows that they depend on change. */
export interface Rule {
  readonly follows: readonly Link[];
  /** Must write only values that differ, or the calculation would never end. */
  bringUpToDate(shop: ShopWriter, ids: readonly string[]): Promise<void>;
}

/** Tells which ids a rule has to update when rows of a table change. */
export interface Link {
  readonly table: SyncedTable;
  /** A query that selects the ids to update, as `id`. */
  concerned(changedIds: readonly string[]): Sql;
  /** The column that holds these ids. If it changes, both the old and the new id are updated. */
  readonly field?: string;
}

/**
 * Updates the ids in a column of the changed rows. With `through(caseItems, 'caseId')`, a changed device updates its
 * repair, and a device that moves to another repair updates both.
 */
export function through<T extends SyncedTable>(table: T, field: keyof T['columns'] & string): Link {
  const column = new Sql(sqlName(field, table.columns[field]));
  return {
    table,
    field,
    concerned: (ids) =>
      sql`SELECT DISTINCT ${column} AS id FROM ${table} WHERE id IN ${ids} AND ${column} IS NOT NULL`,
  };
}

/** More than the longest chain of figures: from a part's price to the repair to the customer. */
const MOST_ROUNDS = 8;

/** Applies the rules to everything that was written, then to what the rules wrote, until nothing changes any more. */
export async function settle(shop: ShopWriter, rules: readonly Rule[]): Promise<void> {
  for (let round = 0; shop.touched.size > 0; round++) {
    if (round === MOST_ROUNDS) throw new Error(`Figures never settle: ${[...shop.touched.keys()].join()}`);
    await applyRules(shop, rules);
  }
}

/** Applies each rule once, in order. That is enough if only new rows were written. */
export async function applyRules(shop: ShopWriter, rules: readonly Rule[]): Promise<void> {
  const touched = new Map(shop.touched);
  shop.touched.clear();
  for (const rule of rules) {
    const ids = await concernedBy(shop, touched, rule.follows);
    if (ids.length > 0) await rule.bringUpToDate(shop, ids);
  }
}

async function concernedBy(
  shop: ShopWriter,
  touched: ReadonlyMap<string, ReadonlySet<string>>,
  links: readonly Link[],
): Promise<string[]> {
  const concerned = new Set<string>();
  for (const { table, field, concerned: select } of links) {
    const changedIds = [...(touched.get(table.name) ?? [])];
    if (changedIds.length === 0) continue;
    for (const { id } of await shop.tx.all(select(changedIds), { id: uuid() })) concerned.add(id);
    for (const before of field ? (shop.moved.get(table.name) ?? []) : []) {
      if (typeof before[field!] === 'string') concerned.add(String(before[field!]));
    }
  }
  return [...concerned];
}
