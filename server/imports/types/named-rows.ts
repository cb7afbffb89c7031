import { readObject } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import type { suppliers } from '#core/db/tables/suppliers.ts';
import type { users } from '#core/db/tables/users.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import { sameName } from '../values/same-name.ts';
import type { Examination } from './import-kind.ts';

type Place = Pick<Examination, 'tx' | 'tenantId'>;

/** Finds the id of an existing row by name. */
export type FindNamed = (name: string) => string | undefined;

/** Finds a category of devices by its name in any language. */
export async function deviceCategoriesNamed({ tx, tenantId }: Place): Promise<FindNamed> {
  const rows = await tx.all(
    sql`SELECT * FROM ${deviceCategories} WHERE ${liveRowsOf(tenantId)}`,
    pick(deviceCategories, 'id', 'name', 'nameI18n', 'presetKey'),
  );
  return finder(
    rows.map(({ id, name, nameI18n, presetKey }) => ({
      id,
      names: [
        name,
        presetKey,
        ...Object.values(readObject(nameI18n)),
        ...(otherNames[presetKey ?? ''] ?? []),
      ],
    })),
  );
}

/** Other common names for the default categories of devices. */
const otherNames: Readonly<Record<string, readonly string[]>> = {
  phone: ['smartphone', 'mobile', 'portable', 'gsm', 'tél', 'téléphone portable', 'هاتف نقال', 'هاتف ذكي'],
  tablet: ['tab', 'لوحة', 'طابلات'],
  laptop: ['pc', 'pc portable', 'portable pc', 'notebook', 'حاسوب', 'كمبيوتر'],
  console: ['console', 'jeux'],
  watch: ['montre', 'smart watch', 'ساعة'],
  tv: ['télé', 'téléviseur', 'تلفزيون'],
};

export async function namedIn(
  { tx, tenantId }: Place,
  table: typeof partCategories | typeof suppliers | typeof users,
): Promise<FindNamed> {
  const rows = await tx.all(
    sql`SELECT id, name FROM ${table} WHERE ${liveRowsOf(tenantId)}`,
    pick(partCategories, 'id', 'name'),
  );
  // The name of a category can contain translations.
  return finder(rows.map(({ id, name }) => ({ id, names: [name, ...Object.values(readObject(name))] })));
}

/** A list such as categories or suppliers, to which an import adds the names that are missing. */
export interface GrowingList {
  /** The id for a name. A missing name gets an id at once, but is only created by `bring`. */
  readonly find: FindNamed;
  /** Creates the entry with this id if it does not exist yet. */
  bring(writer: ImportWriter, id: string | null | undefined): Promise<void>;
}

/**
 * Finds the entries of a list by name, and creates the missing ones as soon as an imported row needs them.
 *
 *     const categories = growing(place, await namedIn(place, partCategories), partCategories);
 *     const id = row.read('category', categories.find, 'unknown');
 *     await categories.bring(writer, id);
 */
export function growing(
  { now, brought }: Pick<Examination, 'now' | 'brought'>,
  known: FindNamed,
  table: typeof deviceCategories | typeof partCategories | typeof suppliers,
): GrowingList {
  const missing = new Map<string, string>();
  return {
    find(written) {
      const name = written.replace(/\s+/g, ' ');
      const key = `${table.name} ${sameName(name)}`;
      const id = known(name) ?? brought.get(key);
      if (id || !sameName(name) || name.length > LONGEST_NAME) return id;
      const made = newId(now);
      brought.set(key, made);
      missing.set(made, name);
      return made;
    },
    async bring(writer, id) {
      const name = missing.get(id ?? '');
      if (!id || name === undefined) return;
      missing.delete(id);
      await writer.create(table, { id, name });
    },
  };
}

const LONGEST_NAME = 120;

function finder(rows: readonly { readonly id: string; readonly names: readonly unknown[] }[]): FindNamed {
  const ids = new Map(
    rows.flatMap(({ id, names }) =>
      names.filter((name) => typeof name === 'string').map((name) => [sameName(name), id] as const),
    ),
  );
  return (name) => ids.get(sameName(name));
}
