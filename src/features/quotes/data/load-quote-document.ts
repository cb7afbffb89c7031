import { sumOf } from '#core/data/group-by.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Container } from '#core/providers/index.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import type { QuoteDocumentData } from '#documents/quotes/quote-document.ts';
import { computeQuoteTotals } from './quote-totals.ts';
import { type QuoteDetail, readQuoteDetail } from './read/quote-detail.ts';

/** A quote as `buildQuoteDocument` needs it. Undefined if there is no such quote. */
export async function loadQuoteDocument(
  container: Container,
  quoteId: string,
): Promise<QuoteDocumentData | undefined> {
  const viewer = container.read(viewerProvider);
  const read = container.read(appDatabaseProvider);
  const quote = viewer && (await readQuoteDetail(read, viewer, quoteId));
  if (!quote) return undefined;
  return {
    ...quote,
    taxes: storedTaxes(quote),
    shop: await container.load(documentShopProvider),
    zone: container.read(shopZoneProvider),
  };
}

/**
 * The tax by rate, worked out anew since only the total is stored. A difference of some centimes is added to the first
 * rate, so that the paper shows the stored total. Undefined for a quote without tax: whether the shop charges any today does not
 * matter.
 */
function storedTaxes({ devices, taxTotal, ...quote }: QuoteDetail) {
  if (taxTotal === 0) return undefined;
  const { taxLines } = computeQuoteTotals({
    ...quote,
    // The stored amounts of discounts count, not the percentages that they came from.
    discountPercentBp: null,
    devices: devices.map((device) => ({ ...device, discountPercentBp: null })),
    taxEnabled: true,
  });
  const taxes = taxLines.filter(({ base, tax }) => base + tax > 0);
  const sum = sumOf(taxes, ({ tax }) => tax);
  return taxes.map(({ rateBp, tax }, index) => ({
    rateBp,
    amount: index === 0 ? tax + taxTotal - sum : tax,
  }));
}
