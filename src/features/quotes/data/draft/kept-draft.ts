/*
 * Defines how unfinished quotes and corrections are kept and read back. Encoding hands the values
 * on unchanged, so the field names of the draft types are also the names in storage. Decoding goes
 * from the quote down to its devices, lines and discounts and names each field, so a field that is
 * not read here is lost on the way back.
 */
import { priceTiers } from '#core/codes/sales.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { currencyOf } from '#core/money/currency.ts';
import { keptNumber } from '#core/money/typed-number.ts';
import { family } from '#core/providers/index.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import type { QuoteDiscount, QuoteDraft, QuoteItemDraft, QuoteLineDraft } from './quote-draft.ts';

/** How an unfinished new quote is kept. */
export const keptQuoteDraft = { encode: (draft: QuoteDraft) => draft, decode, isSaved };

export const quoteDraftStoreProvider = memberDraftStore('quotes.draft', keptQuoteDraft);

/** Unsaved changes to a stored quote, with the quote as it was when the form opened. */
export interface QuoteCorrection {
  readonly before: QuoteDraft;
  readonly draft: QuoteDraft;
}

/**
 * Both halves are whole drafts and go through the same `decode`. There is no `isSaved` here: the
 * quote under correction is stored already, so a check by its id would hold from the start.
 */
export const keptCorrection = {
  encode: (correction: QuoteCorrection) => correction,
  decode: (stored: JsonObject): QuoteCorrection => ({
    before: decode(required(stored, 'before', 'object')),
    draft: decode(required(stored, 'draft', 'object')),
  }),
};

/**
 * The quote's id is part of the key, so corrections of two quotes are kept apart. The draft of a
 * new quote has no such key.
 */
export const quoteCorrectionStoreProvider = family((quoteId: string) =>
  memberDraftStore('quotes.correction', keptCorrection, quoteId),
);

/**
 * Works because the id is made with the empty form and kept in the draft: once a row with that id
 * exists, the draft has become a quote.
 */
async function isSaved(read: Reader, { id }: QuoteDraft): Promise<boolean> {
  return (await countRows(read, sql`${quotes} WHERE id = ${id}`)) > 0;
}

/**
 * Fields that may be null in a draft are read as optional, and a missing one becomes null. The
 * others are required.
 */
function decode(stored: JsonObject): QuoteDraft {
  return {
    ...textsIn(stored, 'id', 'customerName', 'customerPhone', 'validUntil', 'note', 'internalNote'),
    customerId: optional(stored, 'customerId', 'text') ?? null,
    issuedOn: optional(stored, 'issuedOn', 'text') ?? null,
    priceTier: priceTiers.read(stored.priceTier),
    currency: currencyOf(required(stored, 'currency', 'text')),
    pricesIncludeTax: required(stored, 'pricesIncludeTax', 'flag'),
    devices: required(stored, 'devices', 'list').map(decodeItem),
    counterLines: required(stored, 'counterLines', 'list').map(decodeLine),
    discount: discountIn(stored),
  };
}

function decodeItem(item: unknown): QuoteItemDraft {
  const stored = asObject(item);
  return {
    ...textsIn(stored, 'id', 'brand', 'model', 'reportedProblem', 'proposedRepair'),
    deviceCategoryId: optional(stored, 'deviceCategoryId', 'text') ?? null,
    laborPrice: keptNumber(stored, 'laborPrice'),
    taxRateBp: optional(stored, 'taxRateBp', 'number') ?? null,
    lines: required(stored, 'lines', 'list').map(decodeLine),
    discount: discountIn(stored),
  };
}

/**
 * Any kind other than 'part' is read as 'free'.
 */
function decodeLine(line: unknown): QuoteLineDraft {
  const stored = asObject(line);
  // For plain numbers that may be null. Fields that somebody types into go through `keptNumber`
  // instead, as they can also be empty or 'invalid'.
  const number = (field: string) => optional(stored, field, 'number') ?? null;
  return {
    ...textsIn(stored, 'id', 'name'),
    kind: stored.kind === 'part' ? 'part' : 'free',
    partId: optional(stored, 'partId', 'text') ?? null,
    sku: optional(stored, 'sku', 'text') ?? null,
    qty: keptNumber(stored, 'qty'),
    unitPrice: keptNumber(stored, 'unitPrice'),
    priceTier: priceTiers.read(stored.priceTier),
    givenPrice: number('givenPrice'),
    priceOverridden: required(stored, 'priceOverridden', 'flag'),
    discountAmount: keptNumber(stored, 'discountAmount'),
    taxRateBp: number('taxRateBp'),
    unitCost: number('unitCost'),
    available: number('available'),
  };
}

/**
 * Takes the quote or device that holds the discount, not the discount itself.
 */
function discountIn(stored: JsonObject): QuoteDiscount {
  const discount = required(stored, 'discount', 'object');
  return {
    discountAmount: required(discount, 'discountAmount', 'number'),
    discountPercentBp: optional(discount, 'discountPercentBp', 'number') ?? null,
    discountReason: required(discount, 'discountReason', 'text'),
  };
}

function textsIn<Field extends string>(
  stored: JsonObject,
  ...fields: readonly Field[]
): Record<Field, string> {
  const texts = fields.map((field) => [field, required(stored, field, 'text')]);
  // `Object.fromEntries` forgets the field names. The cast holds because each name passed in gets
  // its own entry.
  return Object.fromEntries(texts) as Record<Field, string>;
}
