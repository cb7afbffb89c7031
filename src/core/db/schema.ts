import type { SyncedTable, Table } from './table.ts';

/** Raise it when a declaration gains a table, a column or an index, and mark the addition with `since`. */
export const schemaVersion = 20;

const files = import.meta.glob<Record<string, Table>>('./tables/*.ts', { eager: true });

/** Every table that is declared in `tables/`, parents before their children. */
export const tables: readonly Table[] = Object.values(files)
  .flatMap((file) => Object.values(file))
  .sort((a, b) => a.order - b.order);

export const syncedTables = tables.filter((table): table is SyncedTable => table.sync !== undefined);

export function tableNamed(name: string): Table | undefined {
  return tables.find((table) => table.name === name);
}

/** The table of this name if devices share it. Undefined for local tables. */
export function syncedTableNamed(name: string): SyncedTable | undefined {
  return syncedTables.find((table) => table.name === name);
}
