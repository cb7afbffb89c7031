import { sumIfKnown, sumOf } from '#core/data/group-by.ts';
import { type Discount, discountOf } from '#core/money/discount.ts';
import { roundToStep } from '#core/money/round-to-step.ts';
import { spreadProportionally } from '#core/money/spread-proportionally.ts';
import { taxOf } from '#core/money/tax.ts';

interface QuoteTotalsLine {
  readonly qty: number;
  readonly unitPrice: number;
  /** Null if it is not known here. */
  readonly unitCost: number | null;
  readonly discountAmount: number;
  /** Only used for lines without a device. Lines of a device are taxed at the device's rate. */
  readonly taxRateBp: number;
}

interface QuoteTotalsDevice extends Discount {
  readonly laborPrice: number;
  readonly taxRateBp: number;
  readonly lines: readonly QuoteTotalsLine[];
}

export interface QuoteContent extends Discount {
  readonly devices: readonly QuoteTotalsDevice[];
  readonly counterLines: readonly QuoteTotalsLine[];
  readonly pricesIncludeTax: boolean;
  readonly taxEnabled: boolean;
  /** The step to which the total is rounded, in centimes. */
  readonly roundTo?: number;
}

interface QuoteTaxLine {
  readonly rateBp: number;
  readonly base: number;
  readonly tax: number;
}

export interface ItemTotals {
  readonly lineTotals: readonly number[];
  /** Labour and lines, before the discount of the device. */
  readonly gross: number;
  readonly discount: number;
  readonly subtotal: number;
}

export interface QuoteTotals {
  readonly devices: readonly ItemTotals[];
  readonly counterLineTotals: readonly number[];
  readonly subtotal: number;
  readonly discount: number;
  /** One entry for each tax rate, highest first. Empty if the shop charges no tax. */
  readonly taxLines: readonly QuoteTaxLine[];
  readonly taxTotal: number;
  readonly roundingAdjustment: number;
  readonly total: number;
  /** Null if the cost of a line is not known here. */
  readonly costTotal: number | null;
  readonly margin: number | null;
}

/** Works out the amounts of a quote. The editor, the stored quote and the paper all use this. */
export function computeQuoteTotals(quote: QuoteContent): QuoteTotals {
  const { counterLines, pricesIncludeTax, taxEnabled, roundTo = 1 } = quote;
  const devices = quote.devices.map((device) => {
    const lineTotals = device.lines.map(lineTotal);
    const gross = Math.max(0, device.laborPrice) + sumOf(lineTotals);
    const discount = discountOf(gross, device);
    return { lineTotals, gross, discount, subtotal: gross - discount };
  });
  const counterLineTotals = counterLines.map(lineTotal);

  const amounts = [...devices.map((device) => device.subtotal), ...counterLineTotals];
  const rates = [...quote.devices, ...counterLines].map(({ taxRateBp }) => Math.max(0, taxRateBp));
  const subtotal = sumOf(amounts);
  const discount = discountOf(subtotal, quote);
  const shares = spreadProportionally(discount, amounts);
  const taxLines = taxEnabled
    ? [...new Set(rates)]
        .sort((a, b) => b - a)
        .map((rateBp) => {
          const taxed = sumOf(
            amounts.map((amount, index) => (rates[index] === rateBp ? amount - shares[index]! : 0)),
          );
          const tax = taxOf(taxed, rateBp, pricesIncludeTax);
          return { rateBp, base: pricesIncludeTax ? taxed - tax : taxed, tax };
        })
    : [];
  const taxTotal = sumOf(taxLines, ({ tax }) => tax);

  const exact = subtotal - discount + (pricesIncludeTax ? 0 : taxTotal);
  const total = roundToStep(exact, roundTo);
  const lines = [...quote.devices.flatMap((device) => device.lines), ...counterLines];
  const costTotal = sumIfKnown(lines, ({ qty, unitCost }) => unitCost && qty * unitCost);
  return {
    devices,
    counterLineTotals,
    subtotal,
    discount,
    taxLines,
    taxTotal,
    roundingAdjustment: total - exact,
    total,
    costTotal,
    margin: costTotal === null ? null : total - taxTotal - costTotal,
  };
}

function lineTotal({ qty, unitPrice, discountAmount }: QuoteTotalsLine): number {
  return Math.max(0, qty * unitPrice - Math.max(0, discountAmount));
}
