/*
 * Defines the values of the purchase form and takes them from a blank form to a stored draft and
 * back. A blank purchase gets its ids at once, the check maps the values to a problem for each
 * field, and the draft codec hands the values to the store as they are and rebuilds them field by
 * field. The form screen uses the blank values, the check and the draft provider together. A field
 * added to the type therefore needs a blank value and a line in decode, or it is lost when a draft
 * is restored.
 */
import { type SellerIdType, sellerIdTypes } from '#core/codes/used-devices.ts';
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { photosIn, type TakenPhoto } from '#core/files/images/taken-photo.ts';
import { keptNumber, numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import { invalidPhone } from '#core/phone/invalid-phone.ts';
import { parsePhone } from '#core/phone/phone.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { Signature } from '#core/ui/signature/signature.ts';
import { type FunctionalChecks, functionalChecksIn } from '#features/cases/data/index.ts';
import * as texts from './texts.ts';

/** The values of the form for a purchase, with the ids of the future device and signature. */
export interface TypedPurchase {
  /**
   * Made with the blank form and kept in the draft, so a restored form still has the id by which
   * isSaved looks for the device.
   */
  readonly id: string;
  readonly signatureId: string;
  readonly deviceCategoryId: string | null;
  readonly brand: string;
  readonly model: string;
  readonly storage: string;
  readonly color: string;
  readonly serialImei: string;
  readonly condition: readonly string[];
  readonly checks: FunctionalChecks;
  /**
   * Undefined while nothing is typed, and 'invalid' is possible as well, so read it through
   * numberIn before calculating with it.
   */
  readonly purchasePrice: TypedNumber;
  readonly askingPrice: TypedNumber;
  readonly sellerName: string;
  readonly sellerPhone: string;
  readonly sellerIdType: SellerIdType;
  readonly sellerIdNumber: string;
  readonly idPhotos: readonly TakenPhoto[];
  readonly signature: Signature;
  readonly isConfirmed: boolean;
  readonly note: string;
}

export const emptyPurchase = (): TypedPurchase => ({
  id: newId(),
  signatureId: newId(),
  deviceCategoryId: null,
  brand: '',
  model: '',
  storage: '',
  color: '',
  serialImei: '',
  condition: [],
  checks: {},
  purchasePrice: undefined,
  askingPrice: undefined,
  sellerName: '',
  sellerPhone: '',
  sellerIdType: 'national_id',
  sellerIdNumber: '',
  idPhotos: [],
  signature: [],
  isConfirmed: false,
  note: '',
});

/**
 * An undefined entry means that the field is fine. Brand and model share one problem, reported
 * under model, because either is enough: 'Samsung' with an empty model passes, ' ' with an empty
 * model does not.
 */
export function checkPurchase(purchase: TypedPurchase): Problems<TypedPurchase> {
  const { brand, model, purchasePrice, sellerName, sellerPhone, sellerIdNumber } = purchase;
  // A purchase price of 0 is falsy and gets the text for a missing price, while the asking price
  // may be 0 or left empty. The phone is optional too: an empty one passes, but one that is typed
  // must parse, so '12' is refused. Names and document numbers are trimmed before they are
  // measured.
  return {
    model: (brand + model).trim() ? undefined : texts.makeMissing,
    serialImei: missing(purchase.serialImei) && texts.serialMissing,
    purchasePrice: numberIn(purchasePrice) ? wrongAmount(purchasePrice) : texts.priceMissing,
    askingPrice: wrongAmount(purchase.askingPrice, { mayBeZero: true }),
    sellerName: sellerName.trim().length < 2 ? texts.nameMissing : undefined,
    sellerPhone: sellerPhone.trim() && !parsePhone(sellerPhone) ? invalidPhone : undefined,
    sellerIdNumber: sellerIdNumber.trim().length < 4 ? texts.idNumberMissing : undefined,
    idPhotos: purchase.idPhotos.length === 0 ? texts.idPhotoMissing : undefined,
    signature: purchase.signature.length === 0 ? texts.signatureMissing : undefined,
    isConfirmed: purchase.isConfirmed ? undefined : texts.notConfirmed,
  };
}

/** How an unfinished purchase is kept until its page is closed. */
export const purchaseDraft = {
  // The values go to the store unchanged, so decode has to read the same field names.
  encode: (purchase: TypedPurchase) => purchase,
  decode,
  // A draft counts as saved once a used device with its id exists, which works because the form's
  // id is meant for the future device.
  isSaved: async (read: Reader, { id }: TypedPurchase) =>
    (await countRows(read, sql`${usedDevices} WHERE id = ${id}`)) > 0,
};

export const purchaseDraftProvider = memberDraftStore('used_devices.purchase_draft', purchaseDraft);

/**
 * Has to stay a function declaration: purchaseDraft refers to it while the module loads, before
 * this line is reached, and a const would not be initialised yet. Text fields that are absent
 * become '', and an unknown kind of document becomes 'national_id', as in a blank form. The ids,
 * the two lists and the confirmation are read as required.
 */
function decode(stored: JsonObject): TypedPurchase {
  const written = (field: string) => optional(stored, field, 'text') ?? '';
  return {
    id: required(stored, 'id', 'text'),
    signatureId: required(stored, 'signatureId', 'text'),
    deviceCategoryId: optional(stored, 'deviceCategoryId', 'text') ?? null,
    brand: written('brand'),
    model: written('model'),
    storage: written('storage'),
    color: written('color'),
    serialImei: written('serialImei'),
    condition: required(stored, 'condition', 'list').map(String),
    checks: functionalChecksIn(stored.checks) ?? {},
    purchasePrice: keptNumber(stored, 'purchasePrice'),
    askingPrice: keptNumber(stored, 'askingPrice'),
    sellerName: written('sellerName'),
    sellerPhone: written('sellerPhone'),
    sellerIdType: sellerIdTypes.read(stored.sellerIdType) ?? 'national_id',
    sellerIdNumber: written('sellerIdNumber'),
    idPhotos: photosIn(stored.idPhotos),
    signature: required(stored, 'signature', 'list') as Signature,
    isConfirmed: required(stored, 'isConfirmed', 'flag'),
    note: written('note'),
  };
}
