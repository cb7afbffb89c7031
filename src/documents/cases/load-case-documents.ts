import type { Container } from '#core/providers/index.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { trackingLink, trackingOriginProvider } from '#core/shop/tracking-link.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '../document-shop.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { readCaseRows } from './read-case-rows.ts';

const caseRowsProvider = queryOfCase('caseDocumentRows', undefined, readCaseRows);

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
