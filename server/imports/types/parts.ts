/*
 * Imports parts, which are recognised by SKU or barcode rather than by name. Rows are read into
 * the values they give and a list of codes, and the codes are looked up in the shop and among
 * earlier rows. A match is skipped or updated, and anything else becomes a new part. Categories,
 * suppliers, missing SKUs and stock movements are written only when a finding's `write` runs, in
 * the order of the file, because a later row may update a part that an earlier one creates.
 */
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { partQualities, partUnits } from '#core/codes/parts.ts';
import { newId } from '#core/data/new-id.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { integer } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import { pick, type Row } from '#core/db/table.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { insert } from '#core/db/write.ts';
import {
  type CompatibleModel,
  pricesAt,
  skuProblem,
  universal,
  withTypedModel,
} from '#features/parts/data/index.ts';
import { freeSku, skuAfter } from '../../parts/free-sku.ts';
import { importedQuantities } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import { readFlag } from '../values/read-values.ts';
import { RowReader } from '../values/row-reader.ts';
import { sameName } from '../values/same-name.ts';
import { whatIsSaid } from '../values/what-is-said.ts';
import type { Examination, Finding, ImportKind, ImportRow, RowErrors } from './import-kind.ts';
import { type GrowingList, growing, namedIn } from './named-rows.ts';

type Field = ImportFieldOf<'parts'>;
type Part = Row<typeof parts>;

const required: readonly Field[] = ['name'];

export const partsImport: ImportKind<'parts'> = {
  type: 'parts',
  table: parts,
  required,
  amounts: ['buy_price', 'sell_price', 'sell_price_semi_wholesale', 'sell_price_wholesale'],
  // There is no option to create duplicates: a scanner could not tell two parts with the same code apart.
  strategies: ['skip', 'update'],
  async examine(place, rows) {
    const lists = {
      category: growing(place, await namedIn(place, partCategories), partCategories),
      supplier: growing(place, await namedIn(place, suppliers), suppliers),
    };
    // Runs before the part is written, since the part refers to the ids of these entries. Entries
    // that exist already are left alone.
    const bringLists = async (writer: ImportWriter, { partCategoryId, supplierId }: Given) => {
      await lists.category.bring(writer, partCategoryId);
      await lists.supplier.bring(writer, supplierId);
    };
    const described = rows.map((cells) => readPart(cells, lists));
    const known = await partsWithCodes(
      place,
      described.flatMap(({ codes }) => codes),
    );
    // Looks into `brought` at the time of the call, so a row sees the codes that the rows above it
    // have claimed.
    const partWith = (code: string) => known.get(code) ?? place.brought.get(code);
    const nextSku = skuSeries(place);
    return described.map(({ row, codes, given }): Finding => {
      // The first code with a part decides, and `codesOf` puts the SKU before the barcode.
      const same = codes.map(partWith).find(Boolean);
      if (same && place.strategy === 'skip') {
        // Names the column that caused the match. If the SKU is new and just the barcode is known,
        // the error goes to `barcode`.
        const isBySku = codes.some((code) => code.startsWith('sku ') && partWith(code));
        const errors: RowErrors = isBySku
          ? { sku: ['sku_already_used'] }
          : { barcode: ['barcode_already_used'] };
        return { outcome: 'skipped', isDuplicate: true, errors };
      }
      // The codes in this row belong to two different parts.
      if (codes.some((code) => ![undefined, same].includes(partWith(code)))) {
        // A code that belongs to no part yet is accepted, so a row can give a new barcode to a
        // part found by its SKU. With the SKU of one part and the barcode of another, the row is
        // refused.
        row.refuse('barcode', 'barcode_already_used');
      }
      // A stock that is not taken over may be negative, as in a list that the shop has exported.
      const quantity = same && !place.options.updateQuantities ? null : row.count('quantity');
      // Has to follow the reading of the quantity, which can itself make the row wrong.
      if (row.isWrong) return { outcome: 'refused', errors: row.errors };
      const id = same ?? newId(place.now);
      // Claims the codes for later rows, including a new barcode of an existing part. Refused rows
      // have returned above and claim nothing.
      for (const code of codes) place.brought.set(code, id);
      if (!same)
        return {
          outcome: 'created',
          // The SKU is generated here and not during checking, because by now `brought` holds the
          // SKUs of all accepted rows, also of those further down.
          async write(writer) {
            await bringLists(writer, given);
            const sku = given.sku ?? (await nextSku(writer.shop));
            await createPart(writer, id, { ...given, sku }, quantity);
          },
        };
      return {
        outcome: 'updated',
        isDuplicate: true,
        async write(writer) {
          await bringLists(writer, given);
          await updatePart(writer, id, given, quantity);
        },
      };
    });
  },
};

/**
 * The columns that a row sets. A column that is absent keeps its value in an update, and falls
 * back to a default or a generated SKU in a new part.
 */
type Given = Partial<Part>;

function readPart(cells: ImportRow, lists: Readonly<Record<'category' | 'supplier', GrowingList>>) {
  const row = new RowReader<Field>(cells, required);
  const sku = row.read('sku', readSku, 'format');
  const barcode = row.mark('barcode', 4, 48);
  const sellPrice = row.amount('sell_price');
  // A sell price also switches the part to a fixed price. Without one, both `sellPrice` and
  // `priceMode` are null, so that an empty cell does not change how an existing part is priced.
  const said = {
    name: row.text('name', 2, textLimits.part.name),
    sku,
    barcode,
    partCategoryId: row.read('category', lists.category.find, 'unknown'),
    supplierId: row.read('supplier', lists.supplier.find, 'unknown'),
    brand: row.text('brand', 0, textLimits.part.brand),
    quality: row.code('quality', partQualities, {
      original: ['origine', 'neuf'],
      copy: ['compatible', 'copy'],
    }),
    unit: row.code('unit', partUnits, { piece: ['pcs', 'pc', 'unité', 'u'], m: ['mètre'] }),
    compatibleModels: row.read('compatible', readModels, 'max'),
    packQty: row.count('pack_qty', 1),
    alertThreshold: row.count('alert_threshold'),
    buyPrice: row.amount('buy_price'),
    sellPrice,
    priceMode: sellPrice === null ? null : ('fixed' as const),
    sellPriceSemiWholesale: row.amount('sell_price_semi_wholesale'),
    sellPriceWholesale: row.amount('sell_price_wholesale'),
    location: row.text('location', 0, textLimits.part.location),
    isActive: row.read('active', readFlag, 'boolean'),
  };
  const given: Given = whatIsSaid(said);
  return { row, given, codes: codesOf({ sku, barcode }) };
}

/** Replaces characters that cannot stand in an SKU here: `ECR A10/4G` becomes `ECR-A10-4G`. */
function readSku(text: string): string | undefined {
  // A run of spaces and slashes becomes a single hyphen: `A / B` gives `A-B`, not `A---B`.
  const sku = text.replace(/[\s/]+/g, '-');
  return skuProblem(sku, false) ? undefined : sku;
}

/**
 * Turns a cell into the JSON list that the part stores. A word for universal parts gives the empty
 * list, and `A10; A20` is added model by model. As soon as `withTypedModel` gives undefined, the
 * result stays undefined and the whole cell is reported with `max`.
 */
function readModels(text: string): string | undefined {
  if (Object.values(universal).some((word) => sameName(word) === sameName(text))) return '[]';
  let models: readonly CompatibleModel[] | undefined = [];
  for (const name of text.split(/[,،;|\n]/)) models = models && withTypedModel(models, name);
  return models && JSON.stringify(models);
}

/**
 * Codes carry their kind, so SKU `12345` and barcode `12345` do not match each other. SKUs are
 * compared in lower case, barcodes as written. The prefixes must agree with those in
 * `partsWithCodes`, `skuSeries` and the check for `isBySku`.
 */
function codesOf({ sku, barcode }: Pick<Part, 'sku' | 'barcode'>): string[] {
  return [...(sku ? [`sku ${sku.toLowerCase()}`] : []), ...(barcode ? [`barcode ${barcode}`] : [])];
}

async function partsWithCodes(
  { tx, tenantId }: Examination,
  codes: readonly string[],
): Promise<ReadonlyMap<string, string>> {
  // Takes the prefix off again for the query: `sku ecr-a10` becomes `ecr-a10`, which is compared
  // with the stored SKU in lower case.
  const after = (mark: string) =>
    codes.filter((code) => code.startsWith(mark)).map((code) => code.slice(mark.length));
  const found = await tx.all(
    sql`SELECT id, sku, barcode FROM ${parts}
        WHERE (lower(sku) IN ${after('sku ')} OR barcode IN ${after('barcode ')}) AND ${liveRowsOf(tenantId)}`,
    pick(parts, 'id', 'sku', 'barcode'),
  );
  return new Map(found.flatMap((part) => codesOf(part).map((code) => [code, part.id])));
}

/** Generates SKUs for parts without one, and skips those that occur in the file. */
function skuSeries({ brought }: Examination): (shop: ShopWriter) => Promise<string> {
  // Shared by all calls of one import: the first asks the shop for a free SKU, and later ones
  // continue from the last one given out.
  let last: string | undefined;
  return async (shop) => {
    do last = last === undefined ? await freeSku(shop) : skuAfter(last);
    while (brought.has(`sku ${last.toLowerCase()}`));
    return last;
  };
}

async function createPart(writer: ImportWriter, id: string, given: Given, qty: number | null) {
  // An unknown cost is null, not 0. A part without a price is sold at an open price.
  const unsaid = { buyPrice: null, avgCost: null, priceMode: 'open', name: '' } as const;
  // The row's values come after the defaults and replace them.
  await writer.create(parts, { ...unsaid, ...given, id });
  // The part must exist before its movement. Neither an unknown quantity nor 0 records a movement.
  if (qty) await moveStock(writer, id, { type: 'initial', qty, unitCost: given.buyPrice ?? null });
}

/** Empty cells leave the part's values as they are. A new quantity is that of the branch. */
async function updatePart(writer: ImportWriter, id: string, given: Given, counted: number | null) {
  // The part comes from the shop or from an earlier row, whose `write` must have run by now.
  const part = (await writer.shop.read(parts, id))!;
  const { sellPrice, priceMode, ...others } = given;
  // If the price is calculated from the cost, it follows the file's cost, not its price.
  const price = part.priceMode === 'margin' ? pricesAt(part, given.buyPrice ?? 0) : { sellPrice, priceMode };
  // Taking `sellPrice` and `priceMode` out of `given` leaves undefined for an empty cell. Such
  // entries are removed so that they do not reach the update.
  const values = Object.entries({ ...others, ...price }).filter(([, value]) => value !== undefined);
  await writer.update(parts, part, Object.fromEntries(values));
  if (counted === null || !part.trackStock) return;
  const { branchId } = writer.importer;
  // Without a branch, the movements of all branches are added up. A part without movements has a
  // stock of 0.
  const stock = await writer.shop.tx.first(
    sql`SELECT coalesce(sum(qty), 0) AS qty FROM ${standingMovements}
        WHERE part_id = ${id} AND (${branchId} IS NULL OR branch_id = ${branchId})`,
    { qty: integer() },
  );
  // Stock changes through movements, so the difference is recorded: with 10 in stock and 7 in the
  // file, the adjustment is -3.
  const qty = counted - stock!.qty;
  if (qty === 0) return;
  const correction = { type: 'adjustment', reason: 'count_correction', unitCost: part.avgCost } as const;
  const movementId = await moveStock(writer, id, { ...correction, qty });
  // Keeps the quantity from the file, 7 in that example, beside the movement, whose id is known
  // only after it has been written.
  await writer.shop.tx.run(insert(importedQuantities, { movementId, qty: counted }));
}

type Movement = Pick<Row<typeof stockMovements>, 'type' | 'qty' | 'unitCost'> &
  Partial<Row<typeof stockMovements>>;

/**
 * Records a movement under the importer's branch and user at the time of the writer. These values
 * come after the spread and override any in `movement`.
 */
async function moveStock(writer: ImportWriter, partId: string, movement: Movement): Promise<string> {
  const { branchId, userId } = writer.importer;
  const { now: occurredAt } = writer.shop;
  return writer.create(stockMovements, { ...movement, partId, branchId, userId, occurredAt }, partId);
}
