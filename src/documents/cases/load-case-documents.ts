import type { Container } from '#core/providers/index.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { trackingLink, trackingOriginProvider } from '#core/shop/tracking-link.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '../document-shop.ts';
import { availableCaseDocumentKinds } from './available-documents.ts';
import type { CaseDocumentsData } from './case-documents-data.ts';
import { readCaseRows, usualOffer } from './read-case-rows.ts';
import { readCase, readDevices, readPayments } from './stored-case.ts';

const caseRowsProvider = queryOfCase('caseDocumentRows', undefined, readCaseRows);

/** The documents that can be printed now, for menus. Screens watch this, so it reads only what it needs. */
export const caseDocumentKindsProvider = queryOfCase(
  'caseDocumentKinds',
  [],
  async (read, { tenantId }, caseId) => {
    const repair = await readCase(read, tenantId, caseId);
    if (!repair) return [];
    const [devices, payments] = await Promise.all([readDevices(read, caseId), readPayments(read, repair)]);
    const priced = devices.map((device) => ({ ...device, offer: usualOffer(device, device.laborPrice) }));
    return availableCaseDocumentKinds({ ...repair, devices: priced, payments });
  },
);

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
