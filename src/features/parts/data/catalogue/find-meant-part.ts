import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { findPartByCode } from './part-detail.ts';
import { everyPart, filteredBy, listParts } from './part-list.ts';
import type { PartSummary } from './part-summary.ts';

/**
 * The part for a scanned code or a typed text: the one with exactly this code, or else the first match whose stock is
 * counted and that is not `chosen` yet, as the suggestions show it. An unknown barcode finds nothing.
 */
export async function findMeantPart(
  read: Reader,
  viewer: Viewer,
  text: string,
  { showInactive = false, chosen = [] }: { showInactive?: boolean; chosen?: readonly string[] } = {},
): Promise<PartSummary | undefined> {
  const known = await findPartByCode(read, viewer, text);
  if (known || isBarcode(text)) return known;
  const found = filteredBy(viewer, { ...everyPart, search: text, trackedOnly: true, showInactive });
  const isNew = chosen.length > 0 && sql`p.id NOT IN ${chosen}`;
  return (await listParts(read, every(found, isNew), 1, viewer))[0];
}

export function isBarcode(text: string): boolean {
  return /^\d{6,}$/.test(text);
}
