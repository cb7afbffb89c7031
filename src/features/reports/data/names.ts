/*
 * Reads the names of a shop's technicians, branches, suppliers and categories, and gives back
 * functions that find a name by its id. Each reader runs one query and keeps the rows in a map, so
 * looking up names for many rows costs no further queries. Await the reader once per report, then
 * call the function as often as needed.
 */
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type SyncedTable } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { users } from '#core/db/tables/users.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { categoryName } from '#features/parts/data/index.ts';

// Includes deleted names, because reports go back for years.

/** Returns null for the id `null`, which means "nobody" or "none". */
export type NameOf<Name> = (id: string | null) => Name | null;

/** `const technicianOf = await readTechnicianNames(read, viewer)` */
export const readTechnicianNames = plainNamesIn(users);
export const readBranchNames = plainNamesIn(branches);
export const readSupplierNames = plainNamesIn(suppliers);

/**
 * Has to remain a function declaration: the constants above call it while the module loads, when a
 * `const` down here would not be set yet.
 */
function plainNamesIn(table: SyncedTable) {
  return async (read: Reader, { tenantId }: OfShop): Promise<NameOf<string>> => {
    // The columns of `users` describe the result for the other tables too, so a table passed in
    // needs an `id` and a `name` of the same kind.
    const rows = await read.all(
      sql`SELECT id, name FROM ${table} WHERE tenant_id = ${tenantId}`,
      pick(users, 'id', 'name'),
    );
    return named(new Map(rows.map(({ id, name }) => [id, name])), '—');
  };
}

export async function readCategoryNames(read: Reader, { tenantId }: OfShop): Promise<NameOf<Text>> {
  const rows = await read.all(
    sql`SELECT id, name, name_i18n FROM ${deviceCategories} WHERE tenant_id = ${tenantId}`,
    pick(deviceCategories, 'id', 'name', 'nameI18n'),
  );
  // These names are translated texts, so the dash for an unknown id has to be one as well.
  return named(
    new Map(rows.map(({ id, name, nameI18n }) => [id, storedText(name, nameI18n)])),
    text('—', '—', '—'),
  );
}

export async function readPartCategoryNames(read: Reader, { tenantId }: OfShop): Promise<NameOf<Text>> {
  const rows = await read.all(
    sql`SELECT id, name FROM ${partCategories} WHERE tenant_id = ${tenantId}`,
    pick(partCategories, 'id', 'name'),
  );
  return named(new Map(rows.map(({ id, name }) => [id, categoryName(name)])), text('—', '—', '—'));
}

/**
 * Keeps two cases apart: null stays null, so that callers can word "nobody" themselves, while an
 * id without a row gives the dash.
 */
function named<Name>(names: ReadonlyMap<string, Name>, unknown: Name): NameOf<Name> {
  return (id) => (id === null ? null : (names.get(id) ?? unknown));
}
