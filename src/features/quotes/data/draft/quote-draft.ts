import type { PriceTier } from '#core/codes/sales.ts';
import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import type { quoteLines } from '#core/db/tables/quote-lines.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Discount } from '#core/money/discount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { DeviceCategory } from '#core/shop/device-categories.ts';
import { addDays, type Day } from '#core/time/day.ts';
import { tierPrice } from '#features/sales/data/index.ts';
import type { QuoteRules } from '../quote-rules.ts';

/** What is taken off a device or a whole quote. Whoever gives it says why: of two who do, one gives all of it. */
export interface QuoteDiscount extends Discount {
  readonly discountReason: string;
}

/** A quote while somebody writes or corrects it: the values of its form. Amounts are in centimes, texts as typed. */
export interface QuoteDraft {
  /** The quote's own, from the beginning: however often it is saved, it is one quote. */
  readonly id: string;
  readonly customerId: string | null;
  readonly customerName: string;
  readonly customerPhone: string;
  /** Nothing until it is stored. */
  readonly issuedOn: Day | null;
  /** The last day on which it stands. */
  readonly validUntil: Day;
  /** What parts are added at. */
  readonly priceTier: PriceTier;
  readonly devices: readonly QuoteItemDraft[];
  /** What is sold without a repair. */
  readonly counterLines: readonly QuoteLineDraft[];
  readonly discount: QuoteDiscount;
  readonly note: string;
  /** For the shop: it is not printed. */
  readonly internalNote: string;
  /** These two stay what they were when the quote was begun, whatever the shop sets later. */
  readonly currency: Currency;
  readonly pricesIncludeTax: boolean;
}

/** A device of a quote, with what its repair takes. */
export interface QuoteItemDraft {
  readonly id: string;
  readonly deviceCategoryId: string | null;
  readonly brand: string;
  readonly model: string;
  readonly reportedProblem: string;
  readonly proposedRepair: string;
  readonly laborPrice: TypedNumber;
  /** Nothing while the shop's own rate counts. */
  readonly taxRateBp: number | null;
  readonly lines: readonly QuoteLineDraft[];
  readonly discount: QuoteDiscount;
}

export interface QuoteLineDraft {
  readonly id: string;
  /** A part of the shop, or something that was typed. */
  readonly kind: Row<typeof quoteLines>['kind'];
  readonly partId: string | null;
  readonly name: string;
  readonly sku: string | null;
  readonly qty: TypedNumber;
  readonly unitPrice: TypedNumber;
  readonly priceTier: PriceTier;
  /** What the part was given at, which only those who set prices may change; nothing for what has no fixed price. */
  readonly givenPrice: number | null;
  /** Somebody has set another price than the part had. */
  readonly priceOverridden: boolean;
  readonly discountAmount: TypedNumber;
  /** Of a line at the counter; nothing while the shop's own rate counts. */
  readonly taxRateBp: number | null;
  /** What one costs the shop, to show the margin: nothing to those who may not see it. It is not stored from here. */
  readonly unitCost: number | null;
  /** How many there were when the part was picked; nothing where nobody counts them, or once it is saved. */
  readonly available: number | null;
}

export const noDiscount: QuoteDiscount = { discountAmount: 0, discountPercentBp: null, discountReason: '' };

export function hasDiscount({ discountAmount, discountPercentBp }: Discount): boolean {
  return (discountPercentBp ?? discountAmount) > 0;
}

/** A new quote: one device to fill in, for nobody yet. */
export function emptyQuote({ settings, permissions, today }: QuoteRules): QuoteDraft {
  return {
    id: newId(),
    customerId: null,
    customerName: '',
    customerPhone: '',
    issuedOn: null,
    validUntil: addDays(today, settings.validityDays),
    priceTier: permissions.has('sales.use_price_tiers') ? settings.defaultTier : 'retail',
    devices: [emptyItem()],
    counterLines: [],
    discount: noDiscount,
    note: '',
    internalNote: '',
    currency: settings.currency,
    pricesIncludeTax: settings.pricesIncludeTax,
  };
}

export function emptyItem(deviceCategoryId: string | null = null): QuoteItemDraft {
  return {
    id: newId(),
    deviceCategoryId,
    brand: '',
    model: '',
    reportedProblem: '',
    proposedRepair: '',
    laborPrice: undefined,
    taxRateBp: null,
    lines: [],
    discount: noDiscount,
  };
}

/** Gives devices without a kind the shop's first one. The kinds may only arrive while the form is open. */
export function withDefaultCategory(draft: QuoteDraft, [first]: readonly DeviceCategory[]): QuoteDraft {
  if (!first || draft.devices.every(({ deviceCategoryId }) => deviceCategoryId)) return draft;
  const devices = draft.devices.map((device) => ({
    ...device,
    deviceCategoryId: device.deviceCategoryId ?? first.id,
  }));
  return { ...draft, devices };
}

const newLine = (priceTier: PriceTier) =>
  ({ id: newId(), priceTier, qty: 1, discountAmount: undefined, taxRateBp: null }) as const;

/** A line for what is no part of the shop: `form.addLine('counterLines', freeLine(priceTier))`. */
export function freeLine(priceTier: PriceTier): QuoteLineDraft {
  return {
    ...newLine(priceTier),
    kind: 'free',
    partId: null,
    name: '',
    sku: null,
    unitPrice: undefined,
    givenPrice: null,
    priceOverridden: false,
    unitCost: null,
    available: null,
  };
}

type PickedPart = Pick<
  Row<typeof parts>,
  | 'id'
  | 'name'
  | 'sku'
  | 'priceMode'
  | 'sellPrice'
  | 'sellPriceSemiWholesale'
  | 'sellPriceWholesale'
  | 'trackStock'
  | 'qtyCache'
  | 'reservedQtyCache'
>;

/** A line for a part of the shop, at what it costs at the tier. One without a fixed price waits for somebody to type it. */
export function partLine(
  part: PickedPart,
  priceTier: PriceTier,
  unitCost: number | null = null,
): QuoteLineDraft {
  const price = part.priceMode === 'open' ? null : tierPrice(part, priceTier);
  return {
    ...newLine(priceTier),
    kind: 'part',
    partId: part.id,
    name: part.name,
    sku: part.sku,
    unitPrice: price ?? undefined,
    givenPrice: price,
    priceOverridden: false,
    unitCost,
    available: part.trackStock ? part.qtyCache - part.reservedQtyCache : null,
  };
}

/** Whether the part has no fixed price: somebody types it for each quote. */
export function isOpenPrice({ kind, givenPrice }: QuoteLineDraft): boolean {
  return kind === 'part' && givenPrice === null;
}
