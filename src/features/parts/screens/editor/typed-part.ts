/*
 * Converts a part to what the form holds and back, and checks the form in between. typedPartOf
 * fills the form, checkPart reports problems by field, and partOf builds the values to save,
 * relying on a form that passed the check. Empty fields are an empty string or undefined while
 * typing, and mostly null once saved. What a member without access to costs can see and change is
 * decided by the same Editing value in checking and saving.
 */
import { textLimits } from '#core/data/text-limits.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { missing, tooLong, wrongAmount, wrongQuantity } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { withTypedModel } from '../../data/catalogue/compatible-models.ts';
import { barcodeProblem, partNameProblem, skuProblem } from '../../data/catalogue/part-problems.ts';
import { emptyPart, type PartValues } from '../../data/catalogue/part-request.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { compatible, wrongMargin } from './texts.ts';

type Texts = 'name' | 'sku' | 'barcode' | 'brand' | 'location';
type Numbers =
  | 'buyPrice'
  | 'sellPrice'
  | 'sellPriceSemiWholesale'
  | 'sellPriceWholesale'
  | 'marginBp'
  | 'packQty'
  | 'alertThreshold'
  | 'reorderQty';

/** The values of the form, as they were typed. */
export interface TypedPart
  extends Omit<PartValues, Texts | Numbers>,
    Readonly<Record<Texts, string>>,
    Readonly<Record<Numbers, TypedNumber>> {
  /** A compatible model that was typed but not added to the list yet. */
  readonly typedModel: string;
  /**
   * Used only when a part is created. partOf drops it and savePart reads it from here.
   */
  readonly initialQty: TypedNumber;
  /** A new photo, or `removed`. Undefined keeps the stored one. */
  readonly photo: PickedFile | 'removed' | undefined;
}

export function typedPartOf(part: PartSummary | undefined): TypedPart {
  const { name, sku, barcode, brand, location, ...known } = part ?? emptyPart;
  // New and open-priced parts start with an empty selling price instead of 0, so that the check
  // for a missing price catches it when a fixed price is chosen.
  const isPriced = part !== undefined && part.priceMode !== 'open';
  return {
    ...pickValues(known),
    name,
    sku: sku ?? '',
    barcode: barcode ?? '',
    brand: brand ?? '',
    location: location ?? '',
    buyPrice: known.buyPrice ?? undefined,
    sellPrice: isPriced ? known.sellPrice : undefined,
    sellPriceSemiWholesale: known.sellPriceSemiWholesale ?? undefined,
    sellPriceWholesale: known.sellPriceWholesale ?? undefined,
    marginBp: known.marginBp ?? undefined,
    packQty: known.packQty,
    alertThreshold: known.alertThreshold,
    reorderQty: known.reorderQty ?? undefined,
    typedModel: '',
    initialQty: undefined,
    photo: undefined,
  };
}

/**
 * Names each value to copy, because a PartSummary carries more than the form may hold, such as its
 * id. A further required value that is neither text nor number has to be added here, or
 * typedPartOf no longer matches its type.
 */
function pickValues(part: Omit<PartValues, Texts>) {
  const { partCategoryId, supplierId, compatibleModels, unit, quality, priceMode, isActive, trackStock } =
    part;
  return { partCategoryId, supplierId, compatibleModels, unit, quality, priceMode, isActive, trackStock };
}

export interface Editing {
  /** Undefined for a new part. */
  readonly stored: PartSummary | undefined;
  readonly seesCosts: boolean;
}

/**
 * Whether the form asks for a margin. Members who may not see the cost type the selling price instead, as a margin
 * would reveal it.
 */
export function asksForMargin({ priceMode }: Pick<TypedPart, 'priceMode'>, { seesCosts }: Editing): boolean {
  return priceMode === 'margin' && seesCosts;
}

/**
 * Gives a problem or undefined per field. Values that the chosen mode or the member's rights keep
 * out of the form are not checked, as the member could not correct them.
 */
export function checkPart(typed: TypedPart, editing: Editing): Problems<TypedPart> {
  const price = (amount: TypedNumber) => wrongAmount(amount, { mayBeZero: true });
  const { name, sku, barcode, priceMode, marginBp, packQty, compatibleModels, typedModel } = typed;
  const isMargin = asksForMargin(typed, editing);
  const isOpen = priceMode === 'open';
  // A new part may leave its SKU empty, a stored one may not. The buying price is required only
  // when a margin is asked for. marginBp counts hundredths of a percent, so 100,000 is 1,000% and
  // still allowed, while 100,001 is not. Without stock tracking, the threshold, reorder quantity
  // and initial quantity are left out entirely.
  return {
    name: partNameProblem(name) ?? tooLong(name, textLimits.part.name),
    sku: skuProblem(sku, !editing.stored),
    barcode: barcodeProblem(barcode),
    typedModel: withTypedModel(compatibleModels, typedModel) ? undefined : compatible.tooLong,
    buyPrice: editing.seesCosts
      ? ((isMargin ? missing(typed.buyPrice) : undefined) ?? price(typed.buyPrice))
      : undefined,
    marginBp:
      isMargin && (typeof marginBp !== 'number' || marginBp < 0 || marginBp > 100_000)
        ? wrongMargin
        : undefined,
    sellPrice: isOpen || isMargin ? undefined : (missing(typed.sellPrice) ?? price(typed.sellPrice)),
    sellPriceSemiWholesale: isOpen ? undefined : price(typed.sellPriceSemiWholesale),
    sellPriceWholesale: isOpen ? undefined : price(typed.sellPriceWholesale),
    packQty: missing(packQty) ?? wrongQuantity(packQty, { most: 100_000 }),
    ...(typed.trackStock && {
      alertThreshold:
        missing(typed.alertThreshold) ??
        wrongQuantity(typed.alertThreshold, { least: 0, most: Number.MAX_SAFE_INTEGER }),
      reorderQty: wrongQuantity(typed.reorderQty, { most: Number.MAX_SAFE_INTEGER }),
      initialQty: editing.stored ? undefined : wrongQuantity(typed.initialQty, { least: 0 }),
    }),
  };
}

/** Turns a valid form into the values to save. */
export function partOf(typed: TypedPart, { stored, seesCosts }: Editing): PartValues {
  // These three belong to the form alone. The typed model is merged into the compatible models
  // below, and savePart handles the other two.
  const { typedModel, initialQty: _, photo: __, ...values } = typed;
  const isOtherPrice = stored?.priceMode === 'margin' && typed.sellPrice !== stored.sellPrice;
  // A member who does not see costs edits a margin part through its selling price. If it stays at
  // 125,000, the margin mode is kept. If they type 126,000, the part becomes fixed at that price,
  // as the margin would no longer give it.
  const priceMode = typed.priceMode === 'margin' && !seesCosts && isOtherPrice ? 'fixed' : typed.priceMode;
  // In margin mode the typed selling price is ignored and the stored one passed on, or 0 for a new
  // part. An open price is saved as 0, so readers must look at the mode before they show it.
  const sellPrices = { fixed: numberIn(typed.sellPrice) ?? 0, margin: stored?.sellPrice ?? 0, open: 0 };
  return {
    ...values,
    priceMode,
    compatibleModels: [...(withTypedModel(typed.compatibleModels, typedModel) ?? typed.compatibleModels)],
    buyPrice: numberIn(typed.buyPrice) ?? null,
    sellPrice: sellPrices[priceMode],
    sellPriceSemiWholesale: numberIn(typed.sellPriceSemiWholesale) ?? null,
    sellPriceWholesale: numberIn(typed.sellPriceWholesale) ?? null,
    marginBp: numberIn(typed.marginBp) ?? null,
    packQty: numberIn(typed.packQty) ?? 1,
    alertThreshold: numberIn(typed.alertThreshold) ?? 0,
    reorderQty: numberIn(typed.reorderQty) ?? null,
  };
}
