import { changedValues } from '#core/db/changed-values.ts';
import { type PartialRow, type Row, type SyncedTable, sqlName } from '#core/db/table.ts';
import type { ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';

/** The member who imports a file, and the branch they work in. */
export interface Importer {
  readonly tenantId: string;
  readonly userId: string;
  readonly deviceId: string;
  readonly branchId: string | null;
}

/** A row that an import created or changed. */
export interface WrittenRow {
  /** The record that the row belongs to. A phone number, for example, is undone together with its customer. */
  readonly recordId: string;
  readonly table: SyncedTable;
  readonly rowId: string;
  /** The replaced values. Undefined if the import created the row. */
  readonly before: Readonly<Record<string, unknown>> | undefined;
}

/**
 * Writes the rows of an import, and remembers how to undo that.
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

  /** Remembers a row that was created by other code. */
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
    // Older changes that a device sends later must not replace the imported values.
    const change = { rowId, version, changedAt: shop.now, deviceId: null };
    await noteChange(
      shop.tx,
      change,
      fields.map((field) => sqlName(field, table.columns[field])),
    );
  }
}
