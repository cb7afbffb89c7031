import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { IssueAction } from '#core/sync/issues/issue-actions.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import type { SyncTransaction, SyncWriter, SyncWrites } from '#core/sync/sync-writer.ts';
import { storedFields, type WireRow } from '#core/sync/wire.ts';
import { impliedBy, isGoneOnceReopened } from './implied-values.ts';

type Values = Readonly<Record<string, unknown>>;

/** One change that somebody made to a row. */
export interface Note {
  readonly userId: string;
  /** In the server's time, whatever the device's clock showed. */
  readonly at: number;
  readonly table: SyncedTable;
  readonly id: string;
  readonly did: 'create' | 'update' | 'delete';
  /** The values that they wrote, and those that they saw before. */
  readonly values: Values;
  readonly before: Values;
  /** The `meta` that the server got with the change. */
  readonly meta?: WireRow | undefined;
}

/**
 * Records what people did in a random history, independently of the sync. So it notices changes that the sync loses.
 */
export class Diary {
  readonly notes: Note[] = [];
  /** Refused rows and their authors' decisions. Before a decision, it was open what would become of the row. */
  readonly decisions: Pick<Note, 'userId' | 'at' | 'id'>[] = [];
  readonly #now: () => number;

  constructor(now: () => number) {
    this.#now = now;
  }

  /** Wraps a writer so that its changes are recorded. Changes of a failed transaction are left out. */
  follow(userId: string, writer: SyncWriter, read: Reader): SyncWriter {
    return {
      ...writer,
      ...this.#noted(userId, writer, read, this.notes),
      transaction: async (work, ...given) => {
        const notes: Note[] = [];
        const done = await writer.transaction((tx) => work(this.#followed(userId, tx, notes), ...given));
        this.notes.push(...notes);
        return done;
      },
    };
  }

  /** Records that somebody gives up a refused change, or retries it. */
  async settle(
    userId: string,
    action: IssueAction,
    operations: readonly OutboxOperation[],
    read: Reader,
  ): Promise<void> {
    const at = this.#now();
    for (const { entity, entityId: id, op, changes } of operations) {
      this.decisions.push({ userId, at, id });
      const table = syncedTableNamed(entity);
      if (!table || action !== 'retry' || op === 'transition') continue;
      const before = await read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, asStored(table));
      const values = storedFields(table, JSON.parse(changes) as WireRow);
      const did = op as Note['did'];
      this.notes.push({ userId, at: at + 1, table, id, did, values, before: (before ?? {}) as Values });
    }
  }

  /** Records that a device is lost. Only the server knows how much of its member's last work had arrived. */
  lose(userId: string, since: number): void {
    const at = this.#now();
    const lost = this.notes.filter((note) => note.userId === userId && note.at >= since);
    this.decisions.push(...lost.map(({ id }) => ({ userId, at, id })));
  }

  #followed(userId: string, tx: SyncTransaction, notes: Note[]): SyncTransaction {
    return {
      ...tx,
      ...this.#noted(userId, tx, tx, notes),
      asOwnAction: () => this.#followed(userId, tx.asOwnAction(), notes),
      asServerData: () => this.#followedGuesses(userId, tx.asServerData(), notes),
    };
  }

  /** Wraps the app's guesses at what the server will do. Some of them undo what people wrote. */
  #followedGuesses(userId: string, guesses: SyncTransaction, notes: Note[]): SyncTransaction {
    const noted = this.#noted(userId, guesses, guesses, notes);
    return {
      ...guesses,
      async update(table, id, values, options) {
        const gone = Object.keys(values).filter((field) => isGoneOnceReopened(table, field));
        await (gone.length > 0 ? noted : guesses).update(table, id, values, options);
      },
    };
  }

  #noted(
    userId: string,
    writes: SyncWrites,
    read: Reader,
    notes: Note[],
  ): Pick<SyncWrites, 'create' | 'update' | 'delete'> {
    const note = (
      did: Note['did'],
      table: SyncedTable,
      id: string,
      { values = {}, before = {}, meta }: Partial<Pick<Note, 'values' | 'before' | 'meta'>> = {},
    ) => {
      notes.push({ userId, at: this.#now(), table, id, did, values, before, meta });
    };
    return {
      async create(table, values, options) {
        const id = await writes.create(table, values, options);
        note('create', table, id, { values, meta: options?.meta });
        return id;
      },
      async update(table, id, values, options) {
        const before = await read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, asStored(table));
        await writes.update(table, id, values, options);
        const written = { ...values, ...impliedBy(table, options?.meta) };
        note('update', table, id, { values: written, before: before as Values, meta: options?.meta });
      },
      async delete(table, id, options) {
        await writes.delete(table, id, options);
        // Voiding keeps the row.
        if (!options?.rowChanges) note('delete', table, id);
      },
    };
  }
}
