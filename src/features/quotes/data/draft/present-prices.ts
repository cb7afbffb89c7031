import type { Reader } from '#core/db/database.ts';
import { quotedPrice } from '#features/sales/data/index.ts';
import { readPartsOf } from '../write/parts-of-quote.ts';
import type { QuoteDraft, QuoteLineDraft } from './quote-draft.ts';

/**
 * An unfinished quote at the prices that its parts have by now, with or without tax as the shop says them by now. Prices that
 * somebody has typed stay. Returns the same quote if nothing has changed.
 */
export async function atPresentPrices(
  read: Reader,
  quote: QuoteDraft,
  { tenantId, pricesIncludeTax }: { readonly tenantId: string; readonly pricesIncludeTax: boolean },
): Promise<QuoteDraft> {
  const parts = await readPartsOf(read, tenantId, quote);
  let hasChanged = quote.pricesIncludeTax !== pricesIncludeTax;
  const renewed = (line: QuoteLineDraft): QuoteLineDraft => {
    const part = parts.get(line.partId ?? '');
    const price = part ? quotedPrice(part, line.priceTier, quote.currency) : null;
    if (price === null || line.givenPrice === null || price === line.givenPrice) return line;
    hasChanged = true;
    const isTyped = line.unitPrice !== line.givenPrice;
    return { ...line, givenPrice: price, unitPrice: isTyped ? line.unitPrice : price };
  };
  const devices = quote.devices.map((device) => ({ ...device, lines: device.lines.map(renewed) }));
  const counterLines = quote.counterLines.map(renewed);
  return hasChanged ? { ...quote, pricesIncludeTax, devices, counterLines } : quote;
}
