import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { service } from '#core/providers/index.ts';
import { filteredList, type ListFilter } from '#core/shop/filtered-list.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { type Viewer, viewerProvider } from '#core/shop/viewer.ts';
import { type Day, startOfDay } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { todayProvider } from '#core/time/now.ts';
import {
  everyPart,
  listParts,
  type PartSummary,
  partsFilteredBy,
  readParts,
} from '#features/parts/data/index.ts';

/** What the gallery shows: the best-selling parts, all parts, used devices, or a category with its subcategories. */
export type GalleryChoice = 'frequent' | 'all' | 'usedDevices' | { readonly categoryId: string };

export interface GalleryFilter extends ListFilter {
  /** Undefined until somebody chooses. */
  readonly choice: GalleryChoice | undefined;
}

/** The parts in the gallery. A search looks through all categories. */
export const galleryList = filteredList('gallery', {
  owner: viewerProvider,
  unfiltered: { search: '', choice: undefined } as GalleryFilter,
  where: offeredBy,
  rows: listParts,
  totals: async (read: Reader, where: Sql) => ({
    count: await countRows(read, sql`${parts} p WHERE ${where}`),
  }),
  pageSize: 48,
  keepsFilter: true,
});

function offeredBy(viewer: Viewer, { search, choice }: GalleryFilter): Sql {
  const chosen = search.trim() ? 'all' : choice;
  const categoryId = typeof chosen === 'object' && chosen.categoryId;
  return every(
    chosen === 'usedDevices' && sql`0`,
    partsFilteredBy(viewer, { ...everyPart, search }),
    // Leaves out parts without a price, unless they are sold at a price that is typed each time.
    sql`(p.sell_price > 0 OR p.price_mode = 'open')`,
    categoryId && sql`p.part_category_id IN ${withCategoriesBelow(categoryId)}`,
  );
}

function withCategoriesBelow(id: string): Sql {
  return sql`(WITH RECURSIVE below(id) AS (
    SELECT ${id} UNION SELECT pc.id FROM ${partCategories} pc JOIN below ON pc.parent_id = below.id
  ) SELECT id FROM below)`;
}

const MOST_FREQUENT = 24;
const DAYS = 30;

/** The best-selling parts of the last month. */
export const frequentPartsProvider = shopQuery('frequentParts', [], listFrequentParts, {
  follows: todayProvider,
});

function listFrequentParts(read: Reader, viewer: Viewer, today: Day): Promise<PartSummary[]> {
  const since = startOfDay(today) - DAYS * DAY;
  const { tenantId } = viewer;
  return readParts(
    read,
    viewer,
    // CROSS has SQLite begin with the month's sales, and not with all that was ever sold.
    sql`SELECT p.id FROM ${sales} s
        CROSS JOIN ${saleLines} l ON l.sale_id = s.id AND ${liveRowsOf(tenantId, 'l')}
        JOIN ${parts} p ON p.id = l.part_id AND ${liveRowsOf(tenantId, 'p')} AND p.is_active
        WHERE ${liveRowsOf(tenantId, 's')} AND s.status = 'completed' AND s.sold_at >= ${since}
        GROUP BY p.id ORDER BY sum(l.qty) DESC, p.name LIMIT ${MOST_FREQUENT}`,
  );
}

/**
 * What the gallery shows until somebody chooses: the best-selling parts, or all of them in a shop that has sold
 * nothing. Undefined while that is being looked up.
 */
export const shownChoiceProvider = service(
  'shownChoice',
  (ref): GalleryChoice | undefined => {
    const { choice } = ref.watch(galleryList.filter);
    const { status, data } = ref.watch(frequentPartsProvider);
    if (choice || (!data && status === 'loading')) return choice;
    return data?.length ? 'frequent' : 'all';
  },
  { whileWatched: true },
);
