import { newId } from '#core/data/new-id.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { documentNumber } from '../../rules/document-numbers.ts';
import type { DatedRow, ShopValues, ShopWriter } from '../../store/shop-writer.ts';
import type { Random } from '../random.ts';

export interface SampleShop {
  readonly id: string;
  /** The main branch first. */
  readonly branches: readonly { readonly id: string }[];
  readonly staff: Readonly<Record<'owner' | 'technician' | 'cashier' | 'manager', string>>;
}

/** Collects the rows of a year, so that they can be written all at once. */
export class YearBook {
  readonly shop: SampleShop;
  readonly random: Random;
  readonly now: number;
  readonly #rows = new Map<SyncedTable, DatedRow<SyncedTable>[]>();
  readonly #documents = new Map<string, { standIn: string; moment: number }[]>();

  constructor(shop: SampleShop, random: Random, now: number) {
    this.shop = shop;
    this.random = random;
    this.now = now;
  }

  idAt(moment: number): string {
    return newId(moment, this.random.bytes(16));
  }

  /** Adds a row that was created at a moment. Returns its id. */
  add<T extends SyncedTable>(table: T, createdAt: number, values: ShopValues<T>): string {
    const id = this.idAt(createdAt);
    const row = { id, createdAt, ...values } as DatedRow<SyncedTable>;
    const rows = this.#rows.get(table);
    if (rows) rows.push(row);
    else this.#rows.set(table, [row]);
    return id;
  }

  /** The number of a document. A placeholder until all documents are known and numbered in order. */
  numberAt(prefix: string, moment: number): string {
    const documents = this.#documents.get(prefix) ?? [];
    this.#documents.set(prefix, documents);
    const standIn = `#${prefix}${documents.length}`;
    documents.push({ standIn, moment });
    return standIn;
  }

  /** The number of documents of one kind. */
  countOf(prefix: string): number {
    return this.#documents.get(prefix)?.length ?? 0;
  }

  async write(shop: ShopWriter): Promise<void> {
    const numbers = new Map<unknown, string>();
    for (const [prefix, documents] of this.#documents) {
      const inOrder = documents.toSorted((a, b) => a.moment - b.moment);
      for (const [index, { standIn }] of inOrder.entries())
        numbers.set(standIn, documentNumber(prefix, index + 1));
    }
    for (const [table, rows] of this.#rows) {
      for (const row of rows as Record<string, unknown>[]) {
        for (const field in row) row[field] = numbers.get(row[field]) ?? row[field];
      }
      await shop.createAll(table, rows);
    }
  }
}
