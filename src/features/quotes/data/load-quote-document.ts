import { groupBy, sumOf } from '#core/data/group-by.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { currencyOf } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import type { QuoteDocumentData } from '#documents/quotes/quote-document.ts';
import { computeQuoteTotals, type QuoteTotalsDevice, type QuoteTotalsLine } from './quote-totals.ts';

/** A quote as it is at this moment, for `buildQuoteDocument`; nothing when there is no such quote. */
export async function loadQuoteDocument(
  container: Container,
  quoteId: string,
): Promise<QuoteDocumentData | undefined> {
  const tenantId = container.read(shopIdProvider);
  const quote = tenantId && (await readQuote(container.read(appDatabaseProvider), tenantId, quoteId));
  if (!quote) return undefined;
  const shop = await container.load(documentShopProvider);
  return { ...quote, shop, zone: container.read(shopZoneProvider) };
}

async function readQuote(read: Reader, tenantId: string, quoteId: string) {
  const ofQuote = sql`quote_id = ${quoteId} AND ${notDeleted()}`;
  const [quote, items, lines, settings] = await Promise.all([
    read.first(
      sql`SELECT q.*, cu.name AS linked_name, cu.primary_phone AS linked_phone
          FROM ${quotes} q LEFT JOIN ${customers} cu ON cu.id = q.customer_id
          WHERE q.id = ${quoteId} AND ${liveRowsOf(tenantId, 'q')}`,
      { ...quotes.columns, linkedName: nullable(string()), linkedPhone: nullable(string()) },
    ),
    read.all(
      sql`SELECT *, (SELECT name FROM ${deviceCategories} WHERE id = device_category_id) AS category
          FROM ${quoteItems} WHERE ${ofQuote} ORDER BY item_index`,
      { ...quoteItems.columns, category: nullable(string()) },
    ),
    read.all(sql`SELECT * FROM ${quoteLines} WHERE ${ofQuote} ORDER BY line_index`, quoteLines),
    readTenantSettings(read, tenantId),
  ]);
  if (!quote) return undefined;
  const linesOf = groupBy(lines, ({ quoteItemId }) => quoteItemId);
  const devices = items.map((item) => ({ ...item, lines: linesOf.get(item.id) ?? [] }));
  const freeLines = lines.filter(({ quoteItemId }) => quoteItemId === null);
  const currency = currencyOf(quote.currency);
  const { taxEnabled } = priceSettingsOf(settings, currency);
  return {
    ...quote,
    currency,
    devices,
    freeLines,
    customerName: quote.customerName?.trim() || quote.linkedName?.trim() || undefined,
    customerPhone: quote.customerPhone?.trim() || quote.linkedPhone?.trim() || undefined,
    taxes: taxEnabled ? storedTaxes(quote, devices, freeLines) : undefined,
  };
}

/** The taxes by rate. They come to what the quote was saved with, whatever a centime was rounded to since. */
function storedTaxes(
  quote: Pick<Row<typeof quotes>, 'discountAmount' | 'pricesIncludeTax' | 'taxTotal'>,
  devices: readonly QuoteTotalsDevice[],
  freeLines: readonly QuoteTotalsLine[],
) {
  const { discountAmount, pricesIncludeTax, taxTotal } = quote;
  // The amounts of discounts were worked out when it was saved.
  const stored = devices.map((device) => ({ ...device, discountPercentBp: null }));
  const { taxLines } = computeQuoteTotals({
    devices: stored,
    freeLines,
    discountAmount,
    discountPercentBp: null,
    pricesIncludeTax,
    taxEnabled: true,
  });
  const taxes = taxLines.filter(({ base, tax }) => base + tax > 0);
  const missing = taxTotal > 0 ? taxTotal - sumOf(taxes, ({ tax }) => tax) : 0;
  return taxes.map(({ rateBp, tax }, index) => ({ rateBp, amount: index === 0 ? tax + missing : tax }));
}
