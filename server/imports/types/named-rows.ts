import { readObject } from '#core/data/json.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import type { suppliers } from '#core/db/tables/suppliers.ts';
import type { users } from '#core/db/tables/users.ts';
import { sameName } from '../values/same-name.ts';
import type { Examination } from './import-kind.ts';

type Place = Pick<Examination, 'tx' | 'tenantId'>;

/** Finds by its name what the shop has already; nothing for what it has not. */
export type FindNamed = (name: string) => string | undefined;

/** Finds a kind of device by its name in any language. */
export async function deviceCategoriesNamed({ tx, tenantId }: Place): Promise<FindNamed> {
  const rows = await tx.all(
    sql`SELECT * FROM ${deviceCategories} WHERE ${liveRowsOf(tenantId)}`,
    pick(deviceCategories, 'id', 'name', 'nameI18n', 'presetKey'),
  );
  return finder(
    rows.map(({ id, name, nameI18n, presetKey }) => ({
      id,
      names: [name, presetKey, ...Object.values(readObject(nameI18n))],
    })),
  );
}

export async function namedIn(
  { tx, tenantId }: Place,
  table: typeof partCategories | typeof suppliers | typeof users,
): Promise<FindNamed> {
  const rows = await tx.all(
    sql`SELECT id, name FROM ${table} WHERE ${liveRowsOf(tenantId)}`,
    pick(partCategories, 'id', 'name'),
  );
  return finder(rows.map(({ id, name }) => ({ id, names: [name] })));
}

function finder(rows: readonly { readonly id: string; readonly names: readonly unknown[] }[]): FindNamed {
  const ids = new Map(
    rows.flatMap(({ id, names }) =>
      names.filter((name) => typeof name === 'string').map((name) => [sameName(name), id] as const),
    ),
  );
  return (name) => ids.get(sameName(name));
}
