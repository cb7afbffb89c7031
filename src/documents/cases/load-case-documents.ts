import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { Container } from '#core/providers/index.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { trackingLink, trackingOriginProvider } from '#core/shop/tracking-link.ts';
import { visibleTo } from '#core/shop/viewer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '../document-shop.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { readCaseRows } from './read-case-rows.ts';

/**
 * For members who may see the repair, and for whoever has just taken it in: the customer waits for a receipt, and the device for
 * its label.
 */
const caseRowsProvider = shopQueryBy('caseDocumentRows', undefined, async (read, viewer, caseId: string) => {
  const isJustIn = sql`c.received_by = ${viewer.userId} AND c.status = 'pending' AND c.current_cycle = 1`;
  const [mayPrint, rows] = await Promise.all([
    countRows(read, sql`${cases} c WHERE c.id = ${caseId} AND (${isJustIn} OR (${visibleTo(viewer)}))`),
    readCaseRows(read, viewer, caseId),
  ]);
  return mayPrint ? rows : undefined;
});

/** The current data of a repair for `buildDocument`. Undefined if it does not exist. */
export async function loadCaseDocumentsForPrint(
  container: Container,
  caseId: string,
): Promise<CaseDocumentsData | undefined> {
  const provider = caseRowsProvider(caseId);
  // A watched query may not have noticed the latest change yet.
  container.refresh(provider);
  const [rows, shop] = await Promise.all([container.load(provider), container.load(documentShopProvider)]);
  if (!rows) return undefined;
  const { trackingToken, ...data } = rows;
  return {
    ...data,
    shop,
    zone: container.read(shopZoneProvider),
    now: container.read(clockProvider)(),
    trackingLink: trackingToken && trackingLink(container.read(trackingOriginProvider), trackingToken),
  };
}
