/*
 * Finds the photos of a repair and groups them by device. The query does the choosing and sorting,
 * and the loop only groups, so each device's list keeps the order of the rows. A device without
 * photos has no entry at all.
 */
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** The photos of a repair: for each device the ids of its files, in the order in which they were taken. */
export const caseItemPhotosProvider = queryOfCase('caseItemPhotos', new Map(), readItemPhotos);

async function readItemPhotos(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<ReadonlyMap<string, readonly string[]>> {
  // Photos taken in the same millisecond are ordered by `id`, which keeps their order the same on
  // every read.
  const photos = await read.all(
    sql`SELECT id, attachable_id FROM ${attachments}
        WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} AND attachable_type = 'case_item'
          AND attachable_id IS NOT NULL AND upload_status <> 'failed'
          AND kind IN ('photo_intake', 'photo_before', 'photo_after')
        ORDER BY created_at, id`,
    { id: uuid(), attachableId: uuid() },
  );
  const byDevice = new Map<string, string[]>();
  // Rows (p1, a), (p2, b), (p3, a) become a: [p1, p3] and b: [p2].
  for (const { id, attachableId } of photos) {
    byDevice.set(attachableId, [...(byDevice.get(attachableId) ?? []), id]);
  }
  return byDevice;
}
