import type { PartQuality } from '#core/codes/parts.ts';
import { alphabetical } from '#core/db/alphabetical.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { nothing, readPortion } from '#core/db/portion.ts';
import { countRows } from '#core/db/read-rows.ts';
import { someAreSample } from '#core/db/sample-rows.ts';
import { contains } from '#core/db/search.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { atLevel, type StockLevel } from '../stock/stock-level.ts';
import { type PartSummary, readParts } from './part-summary.ts';
import { formsOfBarcode } from './scanned-barcode.ts';

export interface PartListFilter extends ListFilter {
  readonly categoryId: string | undefined;
  readonly supplierId: string | undefined;
  readonly quality: PartQuality | undefined;
  readonly brand: string | undefined;
  readonly level: StockLevel | undefined;
  /** Only parts with a negative stock. */
  readonly negativeOnly: boolean;
  /** Includes parts that are no longer sold. */
  readonly showInactive: boolean;
  /** Only parts whose stock is counted, and none of the sample: what is booked on those goes with them. */
  readonly trackedOnly: boolean;
}

export const everyPart: PartListFilter = {
  search: '',
  categoryId: undefined,
  supplierId: undefined,
  quality: undefined,
  brand: undefined,
  level: undefined,
  negativeOnly: false,
  showInactive: false,
  trackedOnly: false,
};

/** A condition on the parts `p`: they match the filter. */
export function filteredBy({ tenantId }: Viewer, filter: PartListFilter): Sql {
  const { categoryId, supplierId, quality, brand, level } = filter;
  return every(
    liveRowsOf(tenantId, 'p'),
    !filter.showInactive && sql`p.is_active`,
    categoryId !== undefined && sql`p.part_category_id = ${categoryId}`,
    supplierId !== undefined && sql`p.supplier_id = ${supplierId}`,
    quality !== undefined && sql`p.quality = ${quality}`,
    brand !== undefined && sql`p.brand = ${brand} COLLATE NOCASE`,
    level !== undefined && atLevel[level],
    filter.negativeOnly && sql`p.track_stock AND p.qty_cache < 0`,
    filter.trackedOnly && sql`p.track_stock AND NOT ${someAreSample([sql`p.id`])}`,
    partSearch(filter.search),
  );
}

/** A condition on the parts `p`: they match a typed text or a scanned barcode. */
function partSearch(search: string): Sql | undefined {
  const text = withoutMarks(toLatinDigits(search)).trim();
  if (!text) return undefined;
  const isNamed = contains([name, sql`p.sku`, sql`p.brand`], text);
  return sql`${isNamed} OR p.barcode IN ${formsOfBarcode(text)}`;
}

const name = sql`p.name`;

export const byName = sql`${alphabetical(name)}, p.name, p.id`;

/** Sorted by name. */
export function listParts(read: Reader, where: Sql, limit: number, viewer: Viewer): Promise<PartSummary[]> {
  return readParts(
    read,
    viewer,
    sql`SELECT p.id FROM ${parts} p WHERE ${where}
        ORDER BY ${byName} LIMIT ${limit}`,
  );
}

async function countParts(read: Reader, where: Sql): Promise<{ count: number }> {
  return { count: await countRows(read, sql`${parts} p WHERE ${where}`) };
}

export const partList = filteredList('partList', {
  owner: viewerProvider,
  unfiltered: everyPart,
  where: filteredBy,
  rows: listParts,
  totals: countParts,
});

/**
 * The parts that a picker offers for a text, live. Each text has its own query, so a slow answer never replaces that
 * of a newer text.
 *
 *     const found = usePortion(50, (limit) => partMatchesProvider({ search: 'écran', trackedOnly: true, limit }));
 */
export const partMatchesProvider = shopQueryBy(
  'partMatches',
  nothing,
  (read, viewer, { limit, without = [], inactiveOnly = false, ...filter }: PartMatches) => {
    const isMatch = filteredBy(viewer, { ...everyPart, showInactive: inactiveOnly, ...filter });
    const isNew = without.length > 0 && sql`p.id NOT IN ${without}`;
    const all = sql`SELECT p.id FROM ${parts} p
      WHERE ${every(isMatch, isNew, inactiveOnly && sql`NOT p.is_active`)}`;
    return readPortion(read, { all, by: byName, limit }, (first) => readParts(read, viewer, first));
  },
);

interface PartMatches extends Partial<PartListFilter> {
  readonly limit: number;
  /** The ids of parts that are chosen already. */
  readonly without?: readonly string[];
  /** Only parts that are no longer sold. */
  readonly inactiveOnly?: boolean;
}
