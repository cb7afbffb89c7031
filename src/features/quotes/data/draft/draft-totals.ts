import { numberIn } from '#core/money/typed-number.ts';
import type { PriceSettings } from '#core/shop/price-settings.ts';
import { computeQuoteTotals, type QuoteTotals } from '../quote-totals.ts';
import type { QuoteDraft, QuoteLineDraft } from './quote-draft.ts';

/** What a quote comes to while it is written: the same figures as will be stored and printed. */
export function draftTotals(draft: QuoteDraft, prices: PriceSettings): QuoteTotals {
  return computeQuoteTotals(contentOf(draft, prices));
}

/** A draft in figures. What is left empty, or cannot be read, counts as nothing. */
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
    unitCost: line.unitCost,
    discountAmount: numberIn(line.discountAmount) ?? 0,
    taxRateBp: taxRateOf(line, prices),
  };
}

/** The rate that a device or a line is taxed with, where none of its own was stored. */
export function taxRateOf(
  { taxRateBp }: { readonly taxRateBp: number | null },
  { taxEnabled, defaultTaxRate }: PriceSettings,
): number {
  return taxRateBp ?? (taxEnabled ? defaultTaxRate : 0);
}
