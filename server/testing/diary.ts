import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { SyncWrites } from '#core/sync/sync-writer.ts';

type Values = Readonly<Record<string, unknown>>;

/** One thing that somebody did to a row. */
export interface Note {
  readonly userId: string;
  /** By the server's clock, whatever the device's showed. */
  readonly at: number;
  readonly table: SyncedTable;
  readonly id: string;
  readonly did: 'create' | 'update' | 'delete';
  /** What they wrote, and what they saw before. */
  readonly values: Values;
  readonly before: Values;
}

/**
 * What the people of a history did, as they remember it. The sync's own records have no part in it: what gets lost
 * there is missed here.
 */
export class Diary {
  readonly notes: Note[] = [];
  readonly #now: () => number;

  constructor(now: () => number) {
    this.#now = now;
  }

  /** The same writes, which are noted once `keep` is called: what a transaction takes back was never done. */
  follow<T extends Reader & SyncWrites>(userId: string, tx: T): { tx: T; keep: () => void } {
    const notes: Note[] = [];
    const note = (did: Note['did'], table: SyncedTable, id: string, values: Values, before: Values = {}) => {
      notes.push({ userId, at: this.#now(), table, id, did, values, before });
    };
    const followed: Pick<SyncWrites, 'create' | 'update' | 'delete'> = {
      async create(table, values, options) {
        const id = await tx.create(table, values, options);
        note('create', table, id, values);
        return id;
      },
      async update(table, id, values, options) {
        const before = await tx.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, asStored(table));
        await tx.update(table, id, values, options);
        note('update', table, id, values, before as Values);
      },
      async delete(table, id, options) {
        await tx.delete(table, id, options);
        // A void keeps the row.
        if (!options?.rowChanges) note('delete', table, id, {});
      },
    };
    return { tx: { ...tx, ...followed }, keep: () => this.notes.push(...notes) };
  }
}
