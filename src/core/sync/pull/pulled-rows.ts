import { sameValue } from '#core/data/same-value.ts';
import type { Column } from '#core/db/column.ts';
import { Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { upsertText } from '#core/db/write.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { decodeValue, sharedColumns, WireFormatError, type WireRow } from '../wire.ts';
import type { IsHidden } from './hidden-values.ts';

/** Writes rows of one table as the server sends them. Columns that this version of the app does not know are left out. */
export class PulledRows {
  readonly #table: SyncedTable;
  readonly #columns: ReadonlyMap<string, Column>;
  readonly #isHidden: IsHidden;
  /** Rows of one answer have the same columns, so they share one SQL text. */
  #upsert: { names: readonly string[]; text: string } = { names: [], text: '' };

  constructor(table: SyncedTable, isHidden: IsHidden) {
    this.#table = table;
    this.#isHidden = isHidden;
    this.#columns = sharedColumns(table);
  }

  /** Inserts the row, or updates the one that is there. Columns that the server did not send keep their values. */
  store(row: WireRow): Sql {
    const { names, values } = this.#decode(row);
    if (!names.includes('id')) throw new WireFormatError(`${this.#table.name}: row without id`);
    if (!sameValue(this.#upsert.names, names)) {
      this.#upsert = { names, text: upsertText(this.#table, names) };
    }
    return new Sql(this.#upsert.text, values);
  }

  /** Updates some values of a row that is here. Gives no statement when there are none. */
  change(id: string, { id: _, ...row }: WireRow): Sql | undefined {
    const { names, values } = this.#decode(row);
    if (names.length === 0) return undefined;
    const assignments = names.map((name) => `"${name}" = ?`).join(', ');
    return new Sql(`UPDATE "${this.#table.name}" SET ${assignments} WHERE id = ?`, [...values, id]);
  }

  /** Marks a row deleted. */
  bury(tombstone: WireRow): Sql {
    const { names, values } = this.#decode(tombstone);
    const [id, deletedAt = null, version] = ['id', 'deleted_at', 'sync_version'].map(
      (name) => values[names.indexOf(name)],
    );
    if (id === undefined || version === undefined)
      throw new WireFormatError(`${this.#table.name}: tombstone without id or version`);
    return sql`UPDATE ${this.#table} SET deleted_at = ${deletedAt}, sync_version = ${version} WHERE id = ${id}`;
  }

  #decode(row: WireRow): { names: string[]; values: SqlValue[] } {
    const names: string[] = [];
    const values: SqlValue[] = [];
    for (const [name, column] of this.#columns) {
      const value = row[name];
      if (value === undefined) continue;
      const stored = decodeValue(name, column, value);
      names.push(name);
      values.push(stored === 0 && column.isNullIfHidden && this.#isHidden(column) ? null : stored);
    }
    return { names, values };
  }
}
