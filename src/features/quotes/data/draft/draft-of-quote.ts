/*
 * Turns a stored quote into the draft that the quote form edits. Device lines and counter lines
 * share one conversion, as do the discounts of the quote and of its devices. The draft's plain
 * text fields get an empty string for null, while ids and rates keep their null.
 */
import { formatPhone } from '#core/phone/phone.ts';
import { dayOf } from '#core/time/day.ts';
import type { QuoteDetail, QuoteLine } from '../read/quote-detail.ts';
import type { QuoteDiscount, QuoteDraft, QuoteLineDraft } from './quote-draft.ts';

/**
 * A stored quote as the values of its form. Prices of 0 become empty fields, and missing contact details are taken
 * from the customer.
 */
export function draftOfQuote(quote: QuoteDetail): QuoteDraft {
  const { id, customerId, validUntil, priceTier, currency, pricesIncludeTax } = quote;
  return {
    id,
    customerId,
    customerName: quote.customerName ?? '',
    customerPhone: formatPhone(quote.customerPhone ?? '', { bare: true }),
    issuedOn: dayOf(quote.issuedAt),
    validUntil,
    priceTier,
    currency,
    pricesIncludeTax,
    devices: quote.devices.map((device) => ({
      id: device.id,
      deviceCategoryId: device.deviceCategoryId,
      brand: device.brand ?? '',
      model: device.model ?? '',
      reportedProblem: device.reportedProblem,
      proposedRepair: device.proposedRepair ?? '',
      laborPrice: device.laborPrice || undefined,
      taxRateBp: device.taxRateBp,
      lines: device.lines.map((line) => ({ ...draftOfLine(line), taxRateBp: null })),
      discount: discountGiven(device),
    })),
    counterLines: quote.counterLines.map(draftOfLine),
    discount: discountGiven(quote),
    note: quote.note ?? '',
    internalNote: quote.internalNote ?? '',
  };
}

/**
 * Serves both kinds of line. For a line of a device, the caller then sets `taxRateBp` to null, as
 * the rate stands on the device itself.
 */
function draftOfLine(line: QuoteLine): QuoteLineDraft {
  const { id, kind, partId, name, sku, qty, unitPrice, priceTier, priceMode } = line;
  const { priceOverridden, discountAmount, taxRateBp, unitCost } = line;
  // A part with a fixed price gets its stored price as `givenPrice` too: 450 gives 450 in both
  // fields. With null instead, `isOpenPrice` would take the part for one whose price has to be
  // typed.
  const hasFixedPrice = kind === 'part' && priceMode !== 'open';
  return {
    id,
    kind,
    partId,
    name,
    sku,
    qty,
    unitPrice,
    priceTier,
    givenPrice: hasFixedPrice ? unitPrice : null,
    priceOverridden,
    discountAmount: discountAmount || undefined,
    taxRateBp,
    unitCost,
    available: null,
  };
}

/**
 * Takes a quote or a device, as both store the same three fields. An amount of 700 without a
 * percentage stays 700; with a `discountPercentBp` of 1000 it becomes 0.
 */
function discountGiven(stored: {
  readonly discountAmount: number;
  readonly discountPercentBp: number | null;
  readonly discountReason: string | null;
}): QuoteDiscount {
  const { discountPercentBp, discountReason } = stored;
  // The amount of a percentage follows from the lines. Left out, it cannot look like a changed discount.
  const discountAmount = discountPercentBp === null ? stored.discountAmount : 0;
  return { discountAmount, discountPercentBp, discountReason: discountReason ?? '' };
}
