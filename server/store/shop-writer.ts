import { newId } from '#core/data/new-id.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { integer } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Transaction } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import {
  type NewRow,
  type PartialRow,
  type Row,
  type SyncedTable,
  syncColumns,
  type WholeRow,
} from '#core/db/table.ts';
import { insert, update, upsertAll } from '#core/db/write.ts';
import { shopVersions } from './server-tables.ts';

type Kept = Exclude<keyof typeof syncColumns, 'id' | 'branchId' | 'createdBy' | 'originDeviceId'>;

/** The values that a caller gives for a new row. The others are filled in. */
export type ShopValues<T extends SyncedTable> = Omit<NewRow<T>, Kept | 'id'> & { readonly id?: string };

/** A new row with its own creation time. */
export type DatedRow<T extends SyncedTable> = ShopValues<T> & {
  readonly id: string;
  readonly createdAt: number;
};

/**
 * Writes rows of one shop. Each written row gets the shop's next version, so that devices fetch it.
 *
 *     await inShop(context, tenantId, (shop) => shop.update(parts, id, { qtyCache }));
 */
export class ShopWriter {
  readonly tx: Transaction;
  readonly tenantId: string;
  readonly now: number;
  /** The ids of written rows, by table, from which the shop's arithmetic starts. */
  readonly touched = new Map<string, Set<string>>();
  /** Earlier values of rows that now belong to another row, by table. The figures of the former owner change too. */
  readonly moved = new Map<string, Readonly<Record<string, unknown>>[]>();

  constructor(tx: Transaction, tenantId: string, now: number) {
    this.tx = tx;
    this.tenantId = tenantId;
    this.now = now;
  }

  async create<T extends SyncedTable>(table: T, values: ShopValues<T>): Promise<string> {
    const id = values.id ?? newId();
    const { tenantId, now } = this;
    const row = {
      createdAt: now,
      updatedAt: now,
      ...values,
      id,
      tenantId,
      syncVersion: await this.#nextVersion(),
    };
    await this.tx.run(insert(table, row as unknown as NewRow<T>));
    this.#touch(table, id);
    return id;
  }

  /** Creates many rows in one call. */
  async createAll<T extends SyncedTable>(table: T, rows: readonly DatedRow<T>[]): Promise<void> {
    const { tenantId } = this;
    const firstVersion = (await this.#nextVersion(rows.length)) - rows.length + 1;
    const complete = rows.map((row, index) => ({
      updatedAt: row.createdAt,
      ...row,
      tenantId,
      syncVersion: firstVersion + index,
    }));
    await this.tx.batch(upsertAll(table, complete as unknown as NewRow<T>[]));
    for (const { id } of rows) this.#touch(table, id);
  }

  /** Returns the row's new version. */
  async update<T extends SyncedTable>(table: T, id: string, values: PartialRow<T>): Promise<number> {
    const syncVersion = await this.#nextVersion();
    const changes = { updatedAt: this.now, ...values, syncVersion } as PartialRow<T>;
    if (mayMove(table, values)) {
      const before = await this.read(table, id);
      if (before) this.moved.set(table.name, [...(this.moved.get(table.name) ?? []), before]);
    }
    await this.tx.run(update(table, changes, sql`id = ${id} AND tenant_id = ${this.tenantId}`));
    this.#touch(table, id);
    return syncVersion;
  }

  /** Writes only values that differ from the row, so that devices do not fetch unchanged figures. */
  async updateIfChanged<T extends SyncedTable>(table: T, row: Row<T>, values: PartialRow<T>): Promise<void> {
    const changes = changedValues(row, values);
    const { id } = row as Readonly<Record<string, unknown>>;
    if (Object.keys(changes).length > 0) await this.update(table, String(id), changes);
  }

  /** Gives the row a new version, so that devices fetch it again unchanged. */
  async resend(table: SyncedTable, id: string): Promise<void> {
    const syncVersion = await this.#nextVersion();
    await this.tx.run(update(table, { syncVersion } as PartialRow<SyncedTable>, sql`id = ${id}`));
  }

  /** Marks the row as deleted. It stays, so that devices learn of it. */
  async delete(table: SyncedTable, id: string): Promise<void> {
    await this.update(table, id, { deletedAt: this.now } as PartialRow<SyncedTable>);
  }

  read<T extends SyncedTable>(table: T, id: string): Promise<WholeRow<T> | undefined> {
    return this.tx.first(
      sql`SELECT * FROM ${table} WHERE id = ${id} AND tenant_id = ${this.tenantId}`,
      table,
    ) as Promise<WholeRow<T> | undefined>;
  }

  /** Finds rows that are not deleted: ``shop.find(caseItems, sql`case_id = ${id}`)``. */
  find<T extends SyncedTable>(table: T, where: Sql): Promise<WholeRow<T>[]> {
    return this.tx.all(
      // The plus keeps SQLite from using the index on the shop, which would go through all of its rows.
      sql`SELECT * FROM ${table} WHERE (${where}) AND +tenant_id = ${this.tenantId} AND ${notDeleted()}`,
      table,
    ) as Promise<WholeRow<T>[]>;
  }

  /** Reserves `count` versions. Returns the last one. */
  async #nextVersion(count = 1): Promise<number> {
    const row = await this.tx.first(
      sql`INSERT INTO ${shopVersions} (tenant_id, version) VALUES (${this.tenantId}, ${count})
          ON CONFLICT (tenant_id) DO UPDATE SET version = version + excluded.version RETURNING version`,
      { version: integer() },
    );
    return row!.version;
  }

  #touch(table: SyncedTable, id: string): void {
    const ids = this.touched.get(table.name) ?? new Set();
    this.touched.set(table.name, ids.add(id));
  }
}

/** Whether these values can change which rows this one belongs to. */
function mayMove({ columns }: SyncedTable, values: object): boolean {
  return Object.keys(values).some((field) => !(field in syncColumns) && columns[field]?.kind === 'uuid');
}
