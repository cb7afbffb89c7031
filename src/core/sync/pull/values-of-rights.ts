import type { Permission } from '#core/auth/permissions.ts';
import type { Reader } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { readNames } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { namesIn, readReshapeTables } from './reshape-tables.ts';

// Some members are not told what things cost, or who sold them. When one takes over from another, only these values change:
// they are removed here, and only they are fetched.

export interface Values {
  readonly table: SyncedTable;
  /** The names of the columns. */
  readonly names: readonly string[];
}

/** The values that a change of rights hides or shows. */
export function valuesOfRights(
  before: WireRow | '' | undefined,
  after: WireRow,
): { readonly lost: readonly Values[]; readonly won: readonly Values[] } {
  const [were, are] = [before ? namesIn(before.permissions) : undefined, namesIn(after.permissions)];
  if (!were || !are) return { lost: [], won: [] };
  const shownTo = (held: ReadonlySet<string>) => (rights: readonly Permission[]) =>
    rights.some((right) => held.has(right));
  const [wasShown, isShown] = [shownTo(were), shownTo(are)];
  return {
    lost: valuesWhere((rights) => wasShown(rights) && !isShown(rights)),
    won: valuesWhere((rights) => isShown(rights) && !wasShown(rights)),
  };
}

/** The columns of all tables that are meant for such rights. */
export function valuesWhere(isMeant: (shownTo: readonly Permission[]) => boolean): Values[] {
  return syncedTables.flatMap((table) => {
    const columns = Object.entries(table.columns).filter(([, { shownTo }]) => shownTo && isMeant(shownTo));
    const names = columns.map(([field, column]) => sqlName(field, column));
    return names.length > 0 ? [{ table, names }] : [];
  });
}

export function readTablesToReveal(read: Reader): Promise<string[]> {
  return readNames(read, 'reveal_tables');
}

/** The tables of which this device still lacks rows or values that its member may see. */
export async function readAwaitedTables(read: Reader): Promise<string[]> {
  const awaited = await Promise.all([readReshapeTables(read), readTablesToReveal(read)]);
  return awaited.flat();
}
