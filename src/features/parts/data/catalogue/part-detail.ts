import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { type PartSummary, readParts } from './part-summary.ts';
import { formsOfBarcode } from './scanned-barcode.ts';

/** One part, live, even if it is no longer sold. Undefined if there is none with this id. */
export const partDetailProvider = shopQueryBy('partDetail', undefined, readPart);

export async function readPart(read: Reader, viewer: Viewer, id: string): Promise<PartSummary | undefined> {
  const own = sql`SELECT p.id FROM ${parts} p WHERE p.id = ${id} AND ${liveRowsOf(viewer.tenantId, 'p')}`;
  return (await readParts(read, viewer, own))[0];
}

/**
 * The part with this barcode or, ignoring case, this SKU. A deactivated one is only found if no other has the code.
 *
 *     const part = await findPartByCode(container.read(appDatabaseProvider), viewer, code);
 */
export async function findPartByCode(
  read: Reader,
  viewer: Viewer,
  code: string,
): Promise<PartSummary | undefined> {
  const text = withoutMarks(toLatinDigits(code)).trim();
  if (!text) return undefined;
  const found = sql`SELECT p.id FROM ${parts} p
    WHERE ${liveRowsOf(viewer.tenantId, 'p')} AND (p.barcode IN ${formsOfBarcode(text)} OR p.sku = ${text} COLLATE NOCASE)
    ORDER BY p.is_active DESC, p.barcode IS ${text} DESC LIMIT 1`;
  return (await readParts(read, viewer, found))[0];
}
