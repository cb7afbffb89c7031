import { percentOf } from '#core/money/percent.ts';
import { isReductionAllowed, reductionOf } from '#core/money/reduction.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { availableQty } from '#features/parts/data/index.ts';
import { type Cart, cartAmounts, isOpenPrice, isPriceChanged, leftToPay, priceOf } from './cart.ts';
import { cashDue } from './tender.ts';

/** What this member may do at the counter, according to their rights and the shop's settings. */
export interface CartRules {
  readonly mayUsePriceTiers: boolean;
  /** Includes typing another price for a line. */
  readonly mayApplyDiscounts: boolean;
  /** For discounts and typed prices together, in basis points. */
  readonly highestDiscount: number;
  /** The limit does not apply to prices that they type. */
  readonly maySetPrices: boolean;
  readonly maySellOnCredit: boolean;
  /** More pieces of a part can be sold than the stock holds. */
  readonly allowsNegativeStock: boolean;
}

/** Something that prevents the sale of a cart. */
export interface CartIssue {
  readonly kind: CartIssueKind;
  /** The key of the line that causes it, if a single line does. */
  readonly line?: string;
}

export type CartIssueKind =
  | 'empty'
  | 'tierLocked'
  | 'priceRequired'
  | 'overrideNotAllowed'
  | 'outOfStock'
  | 'discountInvalid'
  | 'discountNotAllowed'
  | 'discountTooHigh'
  | 'amountUnreadable'
  | 'overpaid'
  | 'creditNotAllowed'
  | 'creditNeedsCustomer'
  | 'unpaid'
  | 'cashReceivedTooLow';

/** Everything that prevents the sale, the most urgent first. */
export function cartIssues(cart: Cart, rules: CartRules): CartIssue[] {
  if (cart.lines.length === 0) return [{ kind: 'empty' }];
  return [
    ...tierIssues(cart, rules),
    ...priceIssues(cart, rules),
    ...stockIssues(cart, rules),
    ...discountIssues(cart, rules),
    ...paymentIssues(cart, rules),
  ];
}

function* tierIssues({ tier, lines }: Cart, rules: CartRules): Generator<CartIssue> {
  const isRetail = tier === 'retail' && lines.every((line) => line.tier === 'retail');
  if (!isRetail && !rules.mayUsePriceTiers) yield { kind: 'tierLocked' };
}

function* priceIssues({ lines }: Cart, rules: CartRules): Generator<CartIssue> {
  for (const line of lines) {
    if (isOpenPrice(line) && line.ownPrice === undefined) {
      yield { kind: 'priceRequired', line: line.key };
    } else if (isPriceChanged(line) && !rules.mayApplyDiscounts) {
      yield { kind: 'overrideNotAllowed', line: line.key };
    }
  }
}

/** The same part can be in several lines, at different prices. */
function* stockIssues({ lines }: Cart, rules: CartRules): Generator<CartIssue> {
  if (rules.allowsNegativeStock) return;
  const wanted = new Map<string, number>();
  for (const { key, part, qty } of lines) {
    if (!part?.trackStock) continue;
    const total = (wanted.get(part.id) ?? 0) + qty;
    wanted.set(part.id, total);
    if (total > availableQty(part)) yield { kind: 'outOfStock', line: key };
  }
}

function* discountIssues(cart: Cart, rules: CartRules): Generator<CartIssue> {
  const { discountAmount, discountPercentBp } = cart.discount;
  const value = discountPercentBp ?? discountAmount;
  const whole = discountPercentBp === null ? cartAmounts(cart).subtotal : 10_000;
  if (value < 0 || value > whole) yield { kind: 'discountInvalid' };
  else if (value > 0 && !rules.mayApplyDiscounts) yield { kind: 'discountNotAllowed' };
  else if (
    value > percentOf(whole, rules.highestDiscount) ||
    (rules.mayApplyDiscounts && givesTooMuch(cart, rules))
  )
    yield { kind: 'discountTooHigh' };
}

/** Prices that somebody typed and the discount count together. */
function givesTooMuch(cart: Cart, { maySetPrices, highestDiscount }: CartRules): boolean {
  const lines = cart.lines.map((line) => ({
    qty: line.qty,
    unitPrice: priceOf(line),
    listPrice: maySetPrices || isOpenPrice(line) ? null : line.unitPrice,
  }));
  return !isReductionAllowed(reductionOf(lines, [cartAmounts(cart).discountAmount]), highestDiscount);
}

function* paymentIssues(cart: Cart, rules: CartRules): Generator<CartIssue> {
  const { tender, customer } = cart;
  const { amounts, cashReceived, onCredit } = tender;
  // An amount that cannot be read must not count as 0: the rest would become a debt.
  const isUnreadable = cashReceived === 'invalid' || amounts.some(({ amount }) => typeof amount !== 'number');
  if (isUnreadable) yield { kind: 'amountUnreadable' };
  const left = leftToPay(cart);
  if (left < 0) yield { kind: 'overpaid' };
  if (left > 0 && !onCredit) yield { kind: 'unpaid' };
  if (left > 0 && onCredit) {
    if (!rules.maySellOnCredit) yield { kind: 'creditNotAllowed' };
    if (!customer) yield { kind: 'creditNeedsCustomer' };
  }
  const received = numberIn(cashReceived);
  if (received !== undefined && received < cashDue(tender)) yield { kind: 'cashReceivedTooLow' };
}
