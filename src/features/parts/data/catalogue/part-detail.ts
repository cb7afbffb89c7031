import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { family, liveBy } from '#core/providers/index.ts';
import { type PartSummary, readParts } from './part-summary.ts';
import { type PartViewer, partViewerProvider } from './part-viewer.ts';

/** One part, live, whether it is still sold or not; nothing where the shop has none of that id. */
export const partDetailProvider = family((id: string) =>
  liveBy('partDetail', partViewerProvider, undefined, (ref, viewer) =>
    ref.watch(appDatabaseProvider).watch((read) => readPart(read, viewer, id)),
  ),
);

export async function readPart(
  read: Reader,
  viewer: PartViewer,
  id: string,
): Promise<PartSummary | undefined> {
  const own = sql`SELECT p.id FROM ${parts} p WHERE p.id = ${id} AND ${liveRowsOf(viewer.tenantId, 'p')}`;
  return (await readParts(read, viewer, own))[0];
}

/**
 * The part with a scanned or typed code: its barcode, or else its SKU in any case.
 *
 *     const part = await findPartByCode(container.read(appDatabaseProvider), viewer, code);
 */
export async function findPartByCode(
  read: Reader,
  viewer: PartViewer,
  code: string,
): Promise<PartSummary | undefined> {
  const text = withoutMarks(code).trim();
  if (!text) return undefined;
  const found = sql`SELECT p.id FROM ${parts} p
    WHERE ${liveRowsOf(viewer.tenantId, 'p')} AND (p.barcode = ${text} OR p.sku = ${text} COLLATE NOCASE)
    ORDER BY p.barcode IS ${text} DESC, p.is_active DESC LIMIT 1`;
  return (await readParts(read, viewer, found))[0];
}
