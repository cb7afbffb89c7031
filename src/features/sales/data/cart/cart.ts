import type { PaymentMethod } from '#core/codes/payments.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Discount } from '#core/money/discount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { PickedCustomer } from '#features/customers/data/index.ts';
import { availableQty, hasOpenPrice, type PartSummary } from '#features/parts/data/index.ts';
import { type UsedDevice, usedDeviceLabel } from '#features/used-devices/data/index.ts';
import { saleAmounts } from '../sale-amounts.ts';
import * as tenders from './tender.ts';
import { counterPrice } from './tier-price.ts';

/** What one customer buys at the counter. Each operation returns a new cart, or the same one if it makes no sense. */
export interface Cart {
  /** The id of the future sale. */
  readonly id: string;
  readonly lines: readonly CartLine[];
  /** The price tier at which parts are added. */
  readonly tier: PriceTier;
  readonly currency: Currency;
  readonly customer: PickedCustomer | undefined;
  readonly discount: Discount;
  readonly tender: tenders.Tender;
  readonly freeLines: number;
}

export interface CartLine {
  readonly key: string;
  readonly name: string;
  readonly qty: number;
  readonly tier: PriceTier;
  /**
   * The usual price of one piece: that of the part at its tier, the asking price of a used device, or the typed one.
   */
  readonly unitPrice: number;
  /** Undefined for an article that is not in the shop's stock. */
  readonly part: PartSummary | undefined;
  /** The used device, if the line sells one. Its quantity is always 1. */
  readonly usedDevice?: UsedDevice;
  /** A price that somebody typed for this customer. */
  readonly ownPrice: number | undefined;
}

const noDiscount: Discount = { discountAmount: 0, discountPercentBp: null };

export function emptyCart(id: string, currency: Currency, tier: PriceTier = 'retail'): Cart {
  return {
    id,
    lines: [],
    tier,
    currency,
    customer: undefined,
    discount: noDiscount,
    tender: tenders.cashTender,
    freeLines: 0,
  };
}

/** An empty cart for the next customer, at the same tier. */
export function renewed({ currency, tier }: Cart): Cart {
  return emptyCart(newId(), currency, tier);
}

export function priceOf({ ownPrice, unitPrice }: CartLine): number {
  return ownPrice ?? unitPrice;
}

/** Whether an article has no fixed price, or nobody has priced it yet, so that one is typed at each sale. */
export function isOpenPrice({ part, usedDevice }: Partial<Pick<CartLine, 'part' | 'usedDevice'>>): boolean {
  if (usedDevice) return !usedDevice.askingPrice;
  return part !== undefined && hasOpenPrice(part);
}

/** Whether somebody typed another price than the usual one. Never true for articles without a fixed price. */
export function isPriceChanged(line: CartLine): boolean {
  const { ownPrice, unitPrice } = line;
  return ownPrice !== undefined && ownPrice !== unitPrice && !isOpenPrice(line);
}

export function cartAmounts({ lines, discount, currency }: Pick<Cart, 'lines' | 'discount' | 'currency'>) {
  const priced = lines.map((line) => ({ qty: line.qty, unitPrice: priceOf(line) }));
  return saleAmounts(priced, { ...discount, currency });
}

/** What the ways to pay leave of the total. */
export function leftToPay(cart: Cart): number {
  return cartAmounts(cart).total - tenders.paidBy(cart.tender);
}

export function itemCount({ lines }: Cart): number {
  return sumOf(lines, ({ qty }) => qty);
}

/** The key of the line for a part at a tier. */
export const partKey = (part: Pick<PartSummary, 'id'>, tier: PriceTier) => `part:${part.id}:${tier}`;

export function lineOf(cart: Cart, key: string): CartLine | undefined {
  return cart.lines.find((line) => line.key === key);
}

/** The line that gets another piece of a part: one at its usual price, if there is one. */
export function lineOfPart(cart: Cart, part: Pick<PartSummary, 'id'>): CartLine | undefined {
  const usual = cart.lines.find((line) => isUsual(line, part) && line.tier === cart.tier);
  return usual ?? lineOf(cart, partKey(part, cart.tier));
}

const isUsual = (line: CartLine, part: Pick<PartSummary, 'id'>) =>
  line.part?.id === part.id && line.ownPrice === undefined;

/** Gives the lines of a part, which was just read, its present stock and price: somebody may have corrected them. */
export function updatePart(cart: Cart, part: PartSummary): Cart {
  const lines = cart.lines.map((line) =>
    line.part?.id === part.id
      ? { ...line, part, ...repriced(line, counterPrice(part, line.tier, cart.currency)) }
      : line,
  );
  return changed(cart, { lines });
}

/** The present price of a line's article. One that was typed only because there was none no longer counts. */
function repriced({ unitPrice: before, ownPrice }: CartLine, unitPrice: number) {
  return { unitPrice, ownPrice: before === 0 && unitPrice > 0 ? undefined : ownPrice };
}

export function addPart(before: Cart, part: PartSummary, qty = 1): Cart {
  if (qty < 1) return before;
  const cart = updatePart(before, part);
  const { tier, currency } = cart;
  const known = lineOfPart(cart, part);
  if (known) return setQuantity(cart, known.key, known.qty + qty);
  const line = {
    key: partKey(part, tier),
    name: part.name,
    qty,
    tier,
    unitPrice: counterPrice(part, tier, currency),
    part,
    ownPrice: undefined,
  };
  return changed(cart, { lines: [...cart.lines, line] });
}

export const usedDeviceKey = ({ id }: Pick<UsedDevice, 'id'>) => `device:${id}`;

/** The name of a used device on the screen and on the receipt. */
export function nameOfDevice(device: UsedDevice): string {
  return usedDeviceLabel(device) || device.reference;
}

export function addUsedDevice(cart: Cart, usedDevice: UsedDevice): Cart {
  const key = usedDeviceKey(usedDevice);
  const unitPrice = usedDevice.askingPrice ?? 0;
  if (lineOf(cart, key))
    return changeLine(cart, key, (known) => ({ usedDevice, ...repriced(known, unitPrice) }));
  const line = {
    key,
    name: nameOfDevice(usedDevice),
    qty: 1,
    tier: cart.tier,
    unitPrice,
    part: undefined,
    usedDevice,
    ownPrice: undefined,
  };
  return changed(cart, { lines: [...cart.lines, line] });
}

/** Whether the stock holds `qty` more pieces than are in the cart. Parts that are not counted never run out. */
export function hasStockFor({ lines }: Cart, part: PartSummary, qty = 1): boolean {
  const inCart = sumOf(
    lines.filter((line) => line.part?.id === part.id),
    (line) => line.qty,
  );
  return !part.trackStock || availableQty(part) - inCart >= qty;
}

/** Adds an article that is not in the shop's stock, such as an adapter from next door. */
export function addFreeLine(
  cart: Cart,
  { name, unitPrice, qty }: { name: string; unitPrice: number; qty: number },
): Cart {
  if (!name.trim() || qty < 1 || unitPrice < 0) return cart;
  const freeLines = cart.freeLines + 1;
  const line = { key: `free:${freeLines}`, name: name.trim(), qty, tier: cart.tier, unitPrice };
  return changed(cart, {
    lines: [...cart.lines, { ...line, part: undefined, ownPrice: undefined }],
    freeLines,
  });
}

/** Changes how many pieces a line sells. With 0 the line disappears. */
export function setQuantity(cart: Cart, key: string, qty: number): Cart {
  const line = lineOf(cart, key);
  if (!line) return cart;
  if (qty < 1) return removeLine(cart, key);
  return line.usedDevice ? cart : changeLine(cart, key, () => ({ qty }));
}

export function stepLine(cart: Cart, key: string, step: 1 | -1): Cart {
  return setQuantity(cart, key, (lineOf(cart, key)?.qty ?? 0) + step);
}

export function removeLine(cart: Cart, key: string): Cart {
  return changed(cart, { lines: cart.lines.filter((line) => line.key !== key) });
}

/** Changes the price of a line. Without a price, it gets its usual one back. */
export function setPrice(cart: Cart, key: string, price: number | undefined): Cart {
  if (price !== undefined && price < 0) return cart;
  return changeLine(cart, key, ({ part, usedDevice, unitPrice }) =>
    part || usedDevice ? { ownPrice: price } : { unitPrice: price ?? unitPrice },
  );
}

const tierAfter = { retail: 'semi_wholesale', semi_wholesale: 'wholesale', wholesale: 'retail' } as const;

export function nextTier(cart: Cart): Cart {
  return setTier(cart, tierAfter[cart.tier]);
}

/** Changes the price tier of the whole cart. Prices that somebody typed stay, for as many pieces. */
export function setTier(cart: Cart, tier: PriceTier): Cart {
  const lines: CartLine[] = [];
  for (const line of cart.lines) {
    const { part, ownPrice, qty } = line;
    if (!part || ownPrice !== undefined) {
      lines.push(line);
      continue;
    }
    const same = lines.findIndex((other) => isUsual(other, part));
    const key = partKey(part, tier);
    const isTaken = lineOf(cart, key)?.ownPrice !== undefined;
    const unitPrice = counterPrice(part, tier, cart.currency);
    const moved = { ...line, key: isTaken ? line.key : key, tier, unitPrice };
    if (same < 0) lines.push(moved);
    else lines[same] = { ...lines[same]!, qty: lines[same]!.qty + qty };
  }
  return changed(cart, { lines, tier });
}

/** Sets the customer. Without one, nothing can be left unpaid. */
export function setCustomer(cart: Cart, customer: PickedCustomer | undefined): Cart {
  const tender = customer ? cart.tender : tenders.withCredit(cart.tender, false);
  return changed(cart, { customer, tender });
}

export function setDiscount(cart: Cart, discount: Discount): Cart {
  return changed(cart, { discount });
}

export function toggleMethod(cart: Cart, method: PaymentMethod): Cart {
  return changed(cart, { tender: tenders.withMethod(cart.tender, method) });
}

export function toggleCredit(cart: Cart): Cart {
  return changed(cart, { tender: tenders.withCredit(cart.tender, !cart.tender.onCredit) });
}

export function setMethodAmount(cart: Cart, method: PaymentMethod, amount: TypedNumber): Cart {
  return changed(cart, { tender: tenders.withMethodAmount(cart.tender, method, amount) });
}

export function setCashReceived(cart: Cart, cashReceived: TypedNumber): Cart {
  return { ...cart, tender: { ...cart.tender, cashReceived } };
}

function changeLine(cart: Cart, key: string, change: (line: CartLine) => Partial<CartLine>): Cart {
  return changed(cart, {
    lines: cart.lines.map((line) => (line.key === key ? { ...line, ...change(line) } : line)),
  });
}

function changed(cart: Cart, changes: Partial<Cart>): Cart {
  const next = { ...cart, ...changes };
  // The customer, the discount and the banknote were those of whoever has now bought nothing.
  if (cart.lines.length > 0 && next.lines.length === 0) return renewed(next);
  return { ...next, tender: tenders.covering(next.tender, cartAmounts(next).total) };
}
