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
interface Link {
  readonly table: SyncedTable;
  /** A query that selects the ids to update, as `id`. */
  concerned(changedIds: readonly string[]): Sql;
  /** The column that names them. Where it changed, those that it named before are concerned as well. */
  readonly field?: string;
}

/**
 * By the column that names them. `through(caseItems, 'caseId')`: what changes on a device concerns its repair, and a
 * device that moves to another repair concerns both.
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

/** More rounds than the longest chain, from a part's price over its repair to the customer. */
const MOST_ROUNDS = 8;

/** Does the shop's arithmetic for everything that was written, and for what that writes in turn. */
export async function settle(shop: ShopWriter, rules: readonly Rule[]): Promise<void> {
  for (let round = 0; shop.touched.size > 0; round++) {
    if (round === MOST_ROUNDS) throw new Error(`Figures never settle: ${[...shop.touched.keys()].join()}`);
    await applyRules(shop, rules);
  }
}

/** One round of it. That is enough where nothing but new rows was written, as the rules stand in their order. */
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
