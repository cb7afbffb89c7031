/*
 * Turns the body of a request into typed values for one part, or throws a refusal. partValuesIn
 * passes the raw body to refuseForeignRows first, then picks fields by the member's rights and
 * decodes them, checks their numbers and last the name and codes, which may take queries. The
 * values go back to the caller, and no part is written here.
 */
import type { JsonObject } from '#core/data/json.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { type PartialRow, sqlName } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { Text } from '#core/l10n/text.ts';
import { decodeValue, type Json, type WireRow } from '#core/sync/wire.ts';
import { barcodeProblem, partNameProblem, skuProblem } from '#features/parts/data/index.ts';
import { type Member, may } from '../accounts/member.ts';
import { invalid } from '../http/refusal.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { refuseForeignRows } from '../sync/refuse-foreign-rows.ts';
import { usedBy, wrongNumber } from './texts.ts';
import { wrongNumbersOf } from './wrong-numbers.ts';

type PartValues = PartialRow<typeof parts>;

const edited = [
  'name',
  'sku',
  'barcode',
  'partCategoryId',
  'supplierId',
  'compatibleModels',
  'unit',
  'quality',
  'brand',
  'packQty',
  'priceMode',
  'sellPrice',
  'sellPriceSemiWholesale',
  'sellPriceWholesale',
  'alertThreshold',
  'reorderQty',
  'location',
  'isActive',
  'trackStock',
  'photoAttachmentId',
] as const;
/**
 * Without the right to see buy prices, these keys are skipped without an error, as is any key
 * outside both lists.
 */
const costs = ['buyPrice', 'marginBp'] as const;

/** The values of a part in a request, limited to the fields that the member may edit. */
export async function partValuesIn(
  shop: ShopWriter,
  member: Member,
  body: JsonObject,
  partId: string,
): Promise<PartValues> {
  await refuseForeignRows(shop, parts, { changes: body as WireRow, user_id: member.userId });
  const fields = may(member, 'parts.view_buy_price') ? [...edited, ...costs] : edited;
  const values = Object.fromEntries(
    fields.flatMap((field) => {
      const column = parts.columns[field];
      const name = sqlName(field, column);
      // A key that was not sent stays out of the values, so a partial update can tell it from one
      // sent as null.
      return body[name] === undefined ? [] : [[field, decodeValue(name, column, body[name] as Json)]];
    }),
  ) as PartValues;
  // Errors are keyed by column name, as the request spells its fields. A packQty of 0 is below its
  // minimum of 1 and is reported here.
  const wrong = wrongNumbersOf(values).map((field) => [sqlName(field), wrongNumber]);
  if (wrong.length > 0) throw invalid(Object.fromEntries(wrong));
  await refuseWrongCodes(shop, values, partId);
  return values;
}

/** Refuses codes that are invalid or belong to another part. */
async function refuseWrongCodes(
  { tx, tenantId }: ShopWriter,
  { name, sku, barcode }: PartValues,
  partId: string,
): Promise<void> {
  const takenBy = async (column: 'sku' | 'barcode', code: string) => {
    // SKUs match whatever the case of their ASCII letters, so "ab-1" collides with "AB-1", while
    // barcodes must match exactly. Excluding partId lets a part keep its own code when it is saved
    // again.
    const same = column === 'sku' ? sql`sku = ${code} COLLATE NOCASE` : sql`barcode = ${code}`;
    const other = await tx.first(
      sql`SELECT * FROM ${parts}
          WHERE ${same} AND id <> ${partId} AND ${liveRowsOf(tenantId)}`,
      parts,
    );
    return other && usedBy(other);
  };
  // The query runs only for a code whose form has no problem, because `??` stops at the first text
  // found.
  const problems: [string, Text | false | undefined][] = [
    ['name', name === undefined ? undefined : partNameProblem(name)],
    ['sku', sku != null && (skuProblem(sku, false) ?? (await takenBy('sku', sku)))],
    ['barcode', barcode != null && (barcodeProblem(barcode) ?? (await takenBy('barcode', barcode)))],
  ];
  const found = problems.filter((problem): problem is [string, Text] => Boolean(problem[1]));
  if (found.length > 0) throw invalid(Object.fromEntries(found));
}
