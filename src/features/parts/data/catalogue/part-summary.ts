import { boolean, json, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { someAreSample } from '#core/db/sample-rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { readCompatibleModels } from './compatible-models.ts';
import { categoryName } from './part-options.ts';

const fields = {
  ...pick(parts, 'id', 'name', 'sku', 'barcode', 'partCategoryId', 'supplierId', 'unit', 'quality', 'brand'),
  ...pick(parts, 'buyPrice', 'avgCost', 'marginBp', 'priceMode', 'sellPrice'),
  ...pick(parts, 'sellPriceSemiWholesale', 'sellPriceWholesale', 'packQty', 'reorderQty', 'location'),
  ...pick(
    parts,
    'trackStock',
    'qtyCache',
    'branchQtyCache',
    'reservedQtyCache',
    'alertThreshold',
    'isActive',
  ),
  ...pick(parts, 'photoAttachmentId', 'localDirty'),
};

const shape = {
  ...fields,
  models: json(),
  category: nullable(string()),
  supplierName: nullable(string()),
  /** Part of the sample of a new shop, and removed with it. */
  isSample: boolean(),
};

/** One part as lists, pickers and its page show it. Its costs are null for members who may not see them. */
export type PartSummary = ReturnType<typeof summaryFor>;

/**
 * Reads parts by the ids that a query finds, in its order. The ids are found first, so that the query's `LIMIT`
 * applies before the other tables are joined.
 *
 *     readParts(read, viewer, sql`SELECT p.id FROM ${parts} p WHERE p.supplier_id = ${id} ORDER BY p.name LIMIT 20`)
 */
export async function readParts(read: Reader, viewer: Viewer, ids: Sql): Promise<PartSummary[]> {
  const rows = await read.all(
    sql`WITH found AS MATERIALIZED (SELECT id, row_number() OVER () AS place FROM (${ids}))
        SELECT ${namesOf(fields, 'p')}, p.compatible_models AS models, pc.name AS category,
          s.name AS supplier_name, ${someAreSample([sql`p.id`])} AS is_sample
        FROM found JOIN ${parts} p ON p.id = found.id
        LEFT JOIN ${partCategories} pc ON pc.id = p.part_category_id
        LEFT JOIN ${suppliers} s ON s.id = p.supplier_id
        ORDER BY found.place`,
    shape,
  );
  return rows.map((row) => summaryFor(viewer, row));
}

function summaryFor({ seesCosts }: Viewer, { models, category, ...part }: Shaped<typeof shape>) {
  return {
    ...part,
    ...(!seesCosts && { buyPrice: null, avgCost: null, marginBp: null }),
    compatibleModels: readCompatibleModels(models),
    category: category === null ? null : categoryName(category),
  };
}

/** Where the part is kept. Null for a part without a counted stock, such as a service. */
export function locationOf({ trackStock, location }: PartSummary): string | null {
  return trackStock ? location : null;
}
