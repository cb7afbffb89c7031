/*
 * Judges a quote draft and returns its problems in the shape of the draft, with undefined where a
 * field is fine. Fields are checked one by one, devices and lines through `checkItem` and
 * `checkLine`, and then the discounts are weighed together. Discounts found in the stored quote
 * are looked up by id, so unchanged ones need no permission again. The totals come from
 * `draftTotals`, which gives the price that each discount is measured against.
 */
import { sameValue } from '#core/data/same-value.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { text } from '#core/l10n/text.ts';
import { isReductionAllowed, type Reduction, reductionOf } from '#core/money/reduction.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { invalidAmount } from '#core/ui/fields/field-errors.ts';
import {
  aboveHighest,
  missing,
  tooHighDiscount,
  tooLong,
  wrongAmount,
  wrongReason,
} from '#core/ui/form/checks.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import type { QuoteRules } from '../quote-rules.ts';
import { draftTotals } from './draft-totals.ts';
import {
  hasDiscount,
  isOpenPrice,
  type QuoteDiscount,
  type QuoteDraft,
  type QuoteItemDraft,
  type QuoteLineDraft,
} from './quote-draft.ts';

const limits = textLimits.quote;
/**
 * The messages below spell out 20 devices and 100 lines, so they have to change together with
 * these limits.
 */
export const MOST_ITEMS = 20;
const MOST_LINES = 100;
const MOST_PIECES = 100_000;

const empty = text(
  'Ajoutez au moins un appareil ou une ligne.',
  'Add at least one device or one line.',
  'أضف جهازًا أو سطرًا واحدًا على الأقل.',
);
const tooManyItems = text(
  '20 appareils au maximum par devis.',
  '20 devices at most per quote.',
  '20 جهازًا كحدٍّ أقصى في العرض.',
);
const tooManyLines = text(
  '100 lignes au maximum par devis.',
  '100 lines at most per quote.',
  '100 سطر كحدٍّ أقصى في العرض.',
);
const wrongPhone = text('Numéro de téléphone invalide.', 'Invalid phone number.', 'رقم هاتف غير صالح.');
export const isPast = text(
  'La date ne peut pas être passée.',
  'The date cannot be in the past.',
  'لا يمكن أن يكون التاريخ ماضيًا.',
);
const categoryMissing = text("Choisissez le type d'appareil.", 'Pick the device type.', 'اختر نوع الجهاز.');
const problemMissing = text(
  'Indiquez le problème signalé.',
  'Enter the reported problem.',
  'اذكر العطل المُبلَّغ عنه.',
);
const wrongPercent = text(
  'Pourcentage invalide (0 à 100).',
  'Invalid percentage (0 to 100).',
  'نسبة غير صالحة (من 0 إلى 100).',
);
const wrongQuantity = text('Quantité invalide.', 'Invalid quantity.', 'كمية غير صالحة.');
const notAllowed = text(
  "Vous n'avez pas la permission de faire cela.",
  'You do not have permission to do this.',
  'ليست لديك صلاحية القيام بذلك.',
);
const discountGrew = text(
  'Ce changement rend la remise déjà accordée trop forte. Demandez à un collègue qui peut accorder des remises.',
  'This change makes the discount already given too high. Ask a colleague who may give discounts.',
  'هذا التغيير يجعل الخصم الممنوح سابقًا كبيرًا جدًا. اطلب من زميل يمكنه منح الخصومات.',
);
const tierLocked = text(
  'Les tarifs B et C demandent la permission « Vendre en demi-gros et en gros ».',
  'Tiers B and C need the “Sell at semi-wholesale and wholesale” permission.',
  'التسعيرتان B وC تتطلبان صلاحية «البيع بنصف الجملة والجملة».',
);
const priceLocked = text(
  'Prix du catalogue (modifiable avec « Fixer les prix »)',
  'Catalogue price (editable with “Set prices”)',
  'سعر الكتالوج (يُعدَّل بصلاحية «تحديد الأسعار»)',
);
const priceMissing = text(
  'Saisissez le prix des pièces à prix libre.',
  'Enter the price of the open-price parts.',
  'أدخل سعر القطع ذات السعر الحرّ.',
);

/**
 * What is wrong with a quote. The form uses this, and it is checked again before the quote is written. A colleague with more
 * rights may have given the discounts of the `stored` quote: whoever corrects something else leaves them as they are.
 */
export function checkQuote(draft: QuoteDraft, rules: QuoteRules, stored?: QuoteDraft): Problems<QuoteDraft> {
  const { customerId, customerName, customerPhone, validUntil, priceTier, devices, counterLines } = draft;
  const lines = linesOf(draft);
  const totals = draftTotals(draft, rules.settings);
  // Empty for a new quote, so each of its discounts counts as new.
  const given = discountsIn(stored);
  // A line that the stored quote already has is skipped, whatever its tier is. The map holds such
  // a line even if it had no discount, so `has` tells whether the line was stored.
  const tiers = lines.flatMap((line) => (given.has(line.id) ? [] : line.priceTier));
  if (priceTier !== stored?.priceTier) tiers.push(priceTier);
  const mayUseTiers =
    tiers.every((tier) => tier === 'retail') || rules.permissions.has('sales.use_price_tiers');
  // `totals.devices` is read by index and must have one entry per device, in the same order.
  const devicesProblems = devices.map((device, index) =>
    checkItem(device, { price: totals.devices[index]!.gross, given, rules }),
  );
  const discount = checkDiscount(draft.discount, {
    price: totals.subtotal,
    given: given.get(draft.id),
    rules,
  });
  // When the quote's or a device's discount is already marked, the check on the whole is skipped,
  // so that one mistake is not reported twice.
  const isTold = discount !== undefined || devicesProblems.some((problems) => problems.discount);
  // The name is checked only without a known customer, and the phone number may be blank. Days are
  // compared as text, which works because year, month and day come in that order with fixed
  // widths. An issued quote is measured from its issue day, so it can still be corrected after it
  // has run out. For devices, a problem with their number replaces the problems of the single
  // ones.
  return {
    customerName: customerId === null ? tooLong(customerName, limits.customerName) : undefined,
    customerPhone: customerPhone.trim() && !storedPhone(customerPhone) ? wrongPhone : undefined,
    validUntil: validUntil < (draft.issuedOn ?? rules.today) ? isPast : undefined,
    priceTier: mayUseTiers ? undefined : tierLocked,
    devices: itemCountProblem(draft) ?? devicesProblems,
    counterLines:
      lines.length > MOST_LINES
        ? tooManyLines
        : counterLines.map((line) => checkLine(line, { given, rules })),
    discount: isTold ? discount : tooMuchInAll(draft, rules, stored),
    note: tooLong(draft.note, limits.notes),
    internalNote: tooLong(draft.internalNote, limits.notes),
  };
}

const linesOf = ({ devices, counterLines }: QuoteDraft) => [
  ...devices.flatMap((device) => device.lines),
  ...counterLines,
];

/** The discounts of a quote, its devices and its lines, by their ids. */
type Given = ReadonlyMap<string, unknown>;

/**
 * The quote, its devices and its lines share one map, so their ids must differ. The quote and its
 * devices are stored with a whole discount object, lines with just an amount.
 */
function discountsIn(quote: QuoteDraft | undefined): Given {
  if (!quote) return new Map();
  return new Map<string, unknown>([
    ...[quote, ...quote.devices].map(({ id, discount }) => [id, discount] as const),
    ...linesOf(quote).map(({ id, discountAmount }) => [id, discountAmount] as const),
  ]);
}

/** Several discounts together can exceed the limit, and so can an old one once the quote has become smaller. */
function tooMuchInAll(draft: QuoteDraft, rules: QuoteRules, stored: QuoteDraft | undefined) {
  const mayDiscount = rules.permissions.has('discounts.apply');
  // In a new quote, each discount is marked by itself.
  if (!mayDiscount && !stored) return undefined;
  // Without the permission, the limit is zero and the stored quote's reduction is what can still
  // justify the draft's. Taking a line of ten pieces with 10 % off down to one piece raises that
  // share to 100 %, and the message then speaks of the change, not of a limit.
  const highest = mayDiscount ? rules.highestDiscount : 0;
  const before = stored && reductionIn(stored, rules);
  if (isReductionAllowed(reductionIn(draft, rules), highest, before)) return undefined;
  return mayDiscount ? aboveHighest(highest) : discountGrew;
}

/**
 * Measures the discounts of lines, devices and quote together against the prices before any
 * discount. Numbers that are missing or not yet valid count as 0, so a half-typed draft can be
 * measured too.
 */
function reductionIn(draft: QuoteDraft, { settings }: QuoteRules): Reduction {
  const { devices, discount } = draftTotals(draft, settings);
  const lines = linesOf(draft);
  // Labour joins the lines as one piece at its price, since device discounts apply to it as well.
  const work = draft.devices.map(({ laborPrice }) => ({ qty: 1, unitPrice: laborPrice }));
  const priced = [...lines, ...work].map(({ qty, unitPrice }) => ({
    qty: numberIn(qty) ?? 0,
    unitPrice: numberIn(unitPrice) ?? 0,
    // Only members who may set prices can type another one.
    listPrice: null,
  }));
  const ofLines = lines.map(({ discountAmount }) => numberIn(discountAmount) ?? 0);
  return reductionOf(priced, [...ofLines, ...devices.map((device) => device.discount), discount]);
}

function itemCountProblem({ devices, counterLines }: QuoteDraft) {
  // A quote needs a device or a counter line. Either one is enough.
  if (devices.length + counterLines.length === 0) return empty;
  return devices.length > MOST_ITEMS ? tooManyItems : undefined;
}

interface Known {
  readonly given: Given;
  readonly rules: QuoteRules;
}

/**
 * `price` is what the device costs before its discount, and an amount taken off may not exceed it.
 */
function checkItem(
  device: QuoteItemDraft,
  { price, given, rules }: Known & { readonly price: number },
): Problems<QuoteItemDraft> {
  const { deviceCategoryId, brand, model, reportedProblem, proposedRepair, laborPrice, lines } = device;
  return {
    deviceCategoryId: deviceCategoryId ? undefined : categoryMissing,
    brand: tooLong(brand, limits.brand),
    model: tooLong(model, limits.model),
    reportedProblem: reportedProblem.trim() ? tooLong(reportedProblem, limits.problem) : problemMissing,
    proposedRepair: tooLong(proposedRepair, limits.problem),
    laborPrice: wrongAmount(laborPrice, { mayBeZero: true }),
    lines: lines.map((line) => checkLine(line, { given, rules })),
    discount: checkDiscount(device.discount, { price, given: given.get(device.id), rules }),
  };
}

function checkLine(line: QuoteLineDraft, { given, rules }: Known): Problems<QuoteLineDraft> {
  const { permissions } = rules;
  const { name, qty, unitPrice, givenPrice, discountAmount } = line;
  // A line with an open price has no given price and is not locked. Otherwise the price must equal
  // the given one unless the member may set prices.
  const isLocked = givenPrice !== null && unitPrice !== givenPrice && !permissions.has('cases.set_price');
  // The most that can be taken off: 2 pieces at 50 allow 100. If quantity or price is missing it
  // is 0. An unchanged discount is held to it too, so lowering the quantity can make it invalid.
  const most = (numberIn(qty) ?? 0) * (numberIn(unitPrice) ?? 0);
  return {
    name: missing(name) ?? tooLong(name, textLimits.freeLine),
    qty: typeof qty === 'number' && qty >= 1 && qty <= MOST_PIECES ? undefined : wrongQuantity,
    unitPrice: isLocked ? priceLocked : unitPriceProblem(line),
    discountAmount: wrongAmount(discountAmount, { mayBeZero: true, most })
      ? invalidAmount
      : discountAmount && discountAmount !== given.get(line.id) && !permissions.has('discounts.apply')
        ? notAllowed
        : undefined,
  };
}

function unitPriceProblem(line: QuoteLineDraft) {
  // Tested before the amount, so that an open price left blank gets its own message. A typed 0 is
  // not missing.
  if (isOpenPrice(line) && line.unitPrice === undefined) return priceMissing;
  return wrongAmount(line.unitPrice, { mayBeZero: true, times: line.qty });
}

/**
 * The order of the checks matters. No discount is fine for anyone, so removing one needs no
 * permission. An unchanged discount must still fit its price, but it is spared the permission, the
 * role's limit and the reason, because a colleague may have given it.
 */
function checkDiscount(
  discount: QuoteDiscount,
  { price, given, rules }: { readonly price: number; readonly given: unknown; readonly rules: QuoteRules },
) {
  const { discountAmount, discountPercentBp, discountReason } = discount;
  const { permissions, highestDiscount: highest } = rules;
  // Brings both kinds of discount to a value and its whole: 1000 basis points of 10 000 is 10 %,
  // and so is an amount of 50 on a price of 500. The checks below can then treat them alike.
  const [value, whole] = discountPercentBp === null ? [discountAmount, price] : [discountPercentBp, 10_000];
  if (!hasDiscount(discount)) return undefined;
  // Compares the whole discount, so a change to its reason alone makes it new as well.
  const isNews = !sameValue(discount, given);
  if (isNews && !permissions.has('discounts.apply')) return notAllowed;
  if (value > whole) return discountPercentBp === null ? invalidAmount : wrongPercent;
  if (!isNews) return undefined;
  return (
    tooHighDiscount(value, { price: whole, highest }) ?? wrongReason(discountReason, textLimits.briefReason)
  );
}
