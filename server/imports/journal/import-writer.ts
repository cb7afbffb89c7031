import { changedValues } from '#core/db/changed-values.ts';
import { type PartialRow, type Row, type SyncedTable, sqlName } from '#core/db/table.ts';
import type { ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';

/** Who has a file imported, and where they work. */
export interface Importer {
  readonly tenantId: string;
  readonly userId: string;
  readonly deviceId: string;
  readonly branchId: string | null;
}

/** What an import did to one row of the shop. */
export interface WrittenRow {
  /** What it belongs to: a customer's number goes with the customer. */
  readonly recordId: string;
  readonly table: SyncedTable;
  readonly rowId: string;
  /** What the import has replaced; nothing where it made the row. */
  readonly before: Readonly<Record<string, unknown>> | undefined;
}

/**
 * Writes what a file brings, and remembers how to take that back.
 *
 *     const customerId = await writer.create(customers, values);
 *     await writer.create(customerPhones, { ...phone, customerId }, customerId);
 */
export class ImportWriter {
  readonly shop: ShopWriter;
  readonly importer: Importer;
  readonly written: WrittenRow[] = [];

  constructor(shop: ShopWriter, importer: Importer) {
    this.shop = shop;
    this.importer = importer;
  }

  async create<T extends SyncedTable>(table: T, values: ShopValues<T>, recordId?: string): Promise<string> {
    const { userId } = this.importer;
    const rowId = await this.shop.create(table, { createdBy: userId, updatedBy: userId, ...values });
    this.note(table, rowId, recordId);
    return rowId;
  }

  /** Notes a row that something else has made. */
  note(table: SyncedTable, rowId: string, recordId = rowId): void {
    this.written.push({ recordId, table, rowId, before: undefined });
  }

  async update<T extends SyncedTable>(table: T, row: Row<T>, values: PartialRow<T>): Promise<void> {
    const stored = row as Readonly<Record<string, unknown>>;
    const changes = changedValues(stored, values);
    const fields = Object.keys(changes);
    if (fields.length === 0) return;
    const rowId = String(stored.id);
    const before = Object.fromEntries(fields.map((field) => [field, stored[field]]));
    this.written.push({ recordId: rowId, table, rowId, before });
    const { shop, importer } = this;
    const version = await shop.update(table, rowId, {
      ...changes,
      updatedBy: importer.userId,
    } as PartialRow<T>);
    // What a device did before, and tells later, does not come back.
    const change = { rowId, version, changedAt: shop.now, deviceId: null };
    await noteChange(
      shop.tx,
      change,
      fields.map((field) => sqlName(field, table.columns[field])),
    );
  }
}
