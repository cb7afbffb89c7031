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
import { quotedPrice } from '#features/sales/data/index.ts';
import type { QuoteRules } from '../quote-rules.ts';

/**
 * A discount on a device or a whole quote, with its reason. Amount, percentage and reason are always replaced
 * together.
 */
export interface QuoteDiscount extends Discount {
  readonly discountReason: string;
}

/** The values of a quote's form. Amounts are in centimes, texts as they were typed. */
export interface QuoteDraft {
  /** Made with the empty form. Saving it twice still makes one quote. */
  readonly id: string;
  readonly customerId: string | null;
  readonly customerName: string;
  readonly customerPhone: string;
  /** Null until the quote is stored. */
  readonly issuedOn: Day | null;
  /** The last day on which the quote is valid. */
  readonly validUntil: Day;
  /** The price tier at which parts are added. */
  readonly priceTier: PriceTier;
  readonly devices: readonly QuoteItemDraft[];
  /** Lines that belong to no device. */
  readonly counterLines: readonly QuoteLineDraft[];
  readonly discount: QuoteDiscount;
  readonly note: string;
  /** A note for the staff, which is not printed. */
  readonly internalNote: string;
  /** Both stay as they were when the quote was begun, even if the shop's settings change. */
  readonly currency: Currency;
  readonly pricesIncludeTax: boolean;
}

/** A device to be repaired, with its labour and lines. */
export interface QuoteItemDraft {
  readonly id: string;
  readonly deviceCategoryId: string | null;
  readonly brand: string;
  readonly model: string;
  readonly reportedProblem: string;
  readonly proposedRepair: string;
  readonly laborPrice: TypedNumber;
  /** Null for the shop's rate. */
  readonly taxRateBp: number | null;
  readonly lines: readonly QuoteLineDraft[];
  readonly discount: QuoteDiscount;
}

export interface QuoteLineDraft {
  readonly id: string;
  /** Whether the line names a part from the stock or something that was typed. */
  readonly kind: Row<typeof quoteLines>['kind'];
  readonly partId: string | null;
  readonly name: string;
  readonly sku: string | null;
  readonly qty: TypedNumber;
  readonly unitPrice: TypedNumber;
  readonly priceTier: PriceTier;
  /**
   * The part's price when it was added. Only members who may set prices can change it. Null for a part without a fixed
   * price.
   */
  readonly givenPrice: number | null;
  /** Somebody typed another price than the part had. */
  readonly priceOverridden: boolean;
  readonly discountAmount: TypedNumber;
  /** Null for the shop's rate. Only used for lines without a device. */
  readonly taxRateBp: number | null;
  /**
   * The cost of one piece, to show the margin. Null if it is not known here. Saving reads the cost elsewhere.
   */
  readonly unitCost: number | null;
  /** How many pieces were available when the part was added. Null if they are not counted, and for stored lines. */
  readonly available: number | null;
}

export const noDiscount: QuoteDiscount = { discountAmount: 0, discountPercentBp: null, discountReason: '' };

export function hasDiscount({ discountAmount, discountPercentBp }: Discount): boolean {
  return (discountPercentBp ?? discountAmount) > 0;
}

/** A new quote with one empty device and no customer. */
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

/**
 * Gives the shop's first category to each device without one. On a new device, the categories may arrive after the
 * form has opened.
 */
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

/** An empty line for something that is not in the stock: `form.addLine('counterLines', freeLine(priceTier))`. */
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

/** A line for a part at its price in this tier. If the part has no fixed price, the field is left empty. */
export function partLine(
  part: PickedPart,
  priceTier: PriceTier,
  currency: Currency,
  unitCost: number | null = null,
): QuoteLineDraft {
  const price = quotedPrice(part, priceTier, currency);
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

/** Whether the line sells a part without a fixed price, so that one has to be typed. */
export function isOpenPrice({ kind, givenPrice }: QuoteLineDraft): boolean {
  return kind === 'part' && givenPrice === null;
}
