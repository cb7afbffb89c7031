import { numberIn } from '#core/money/typed-number.ts';
import type { PriceSettings } from '#core/shop/price-settings.ts';
import { computeQuoteTotals, type QuoteTotals } from '../quote-totals.ts';
import type { QuoteDraft, QuoteLineDraft } from './quote-draft.ts';

/** The amounts of a quote while it is written, equal to those that will be stored and printed. */
export function draftTotals(draft: QuoteDraft, prices: PriceSettings): QuoteTotals {
  return computeQuoteTotals(contentOf(draft, prices));
}

/** A draft as numbers. Empty and unreadable fields count as 0. */
function contentOf(draft: QuoteDraft, prices: PriceSettings) {
  const { taxEnabled, roundTotalTo: roundTo } = prices;
  return {
    ...draft,
    ...draft.discount,
    taxEnabled,
    roundTo,
    devices: draft.devices.map((device) => ({
      ...device,
      ...device.discount,
      laborPrice: numberIn(device.laborPrice) ?? 0,
      taxRateBp: taxRateOf(device, prices),
      lines: device.lines.map((line) => figuresOf(line, prices)),
    })),
    counterLines: draft.counterLines.map((line) => figuresOf(line, prices)),
  };
}

function figuresOf(line: QuoteLineDraft, prices: PriceSettings) {
  return {
    qty: numberIn(line.qty) ?? 0,
    unitPrice: numberIn(line.unitPrice) ?? 0,
    // Nobody says what a typed line costs the shop.
    unitCost: line.unitCost ?? (line.partId === null ? 0 : null),
    discountAmount: numberIn(line.discountAmount) ?? 0,
    taxRateBp: taxRateOf(line, prices),
  };
}

/** The tax rate of a device or line: its own, or else the shop's. */
export function taxRateOf(
  { taxRateBp }: { readonly taxRateBp: number | null },
  { taxEnabled, defaultTaxRate }: PriceSettings,
): number {
  return taxRateBp ?? (taxEnabled ? defaultTaxRate : 0);
}
