import type { Permission } from '#core/auth/permissions.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { readState, writeState } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { textsOf } from './reshape-tables.ts';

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
  const [were, are] = [before ? textsOf(before.permissions) : undefined, textsOf(after.permissions)];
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

export async function readTablesToReveal(read: Reader): Promise<string[]> {
  return ((await readState(read, 'reveal_tables')) ?? '').split(',').filter(Boolean);
}

export async function writeTablesToReveal(write: Writer, names: readonly string[]): Promise<void> {
  await writeState(write, 'reveal_tables', [...new Set(names)].sort().join(',') || undefined);
}
