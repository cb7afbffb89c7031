import type { PaymentMethod } from '#core/codes/payments.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Discount } from '#core/money/discount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { PickedCustomer } from '#features/customers/data/index.ts';
import { availableQty, type PartSummary } from '#features/parts/data/index.ts';
import { type UsedDevice, usedDeviceLabel } from '#features/used-devices/data/index.ts';
import { saleAmounts } from '../sale-amounts.ts';
import * as tenders from './tender.ts';
import { tierPrice } from './tier-price.ts';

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

/** Whether an article has no fixed price, so that one is typed at each sale. */
export function isOpenPrice({ part, usedDevice }: Partial<Pick<CartLine, 'part' | 'usedDevice'>>): boolean {
  return usedDevice ? !usedDevice.askingPrice : part?.priceMode === 'open';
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

export function itemCount({ lines }: Cart): number {
  return sumOf(lines, ({ qty }) => qty);
}

/** The key of the line for a part at a tier. */
export const partKey = (part: Pick<PartSummary, 'id'>, tier: PriceTier) => `part:${part.id}:${tier}`;

export function lineOf(cart: Cart, key: string): CartLine | undefined {
  return cart.lines.find((line) => line.key === key);
}

export function addPart(cart: Cart, part: PartSummary, qty = 1): Cart {
  if (qty < 1) return cart;
  const { tier } = cart;
  const key = partKey(part, tier);
  // `part` was just read. Lines that hold the same part get its new stock, too.
  const lines = cart.lines.map((line) => (line.part?.id === part.id ? { ...line, part } : line));
  const known = lineOf(cart, key);
  if (known) return setQuantity({ ...cart, lines }, key, known.qty + qty);
  const line = {
    key,
    name: part.name,
    qty,
    tier,
    unitPrice: tierPrice(part, tier),
    part,
    ownPrice: undefined,
  };
  return changed(cart, { lines: [...lines, line] });
}

export const usedDeviceKey = ({ id }: Pick<UsedDevice, 'id'>) => `device:${id}`;

/** The name of a used device on the screen and on the receipt. */
export function nameOfDevice(device: UsedDevice): string {
  return usedDeviceLabel(device) || device.reference;
}

export function addUsedDevice(cart: Cart, usedDevice: UsedDevice): Cart {
  const key = usedDeviceKey(usedDevice);
  if (lineOf(cart, key)) return cart;
  const line = {
    key,
    name: nameOfDevice(usedDevice),
    qty: 1,
    tier: cart.tier,
    unitPrice: usedDevice.askingPrice ?? 0,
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

/** Changes the price tier of the whole cart. Prices that somebody typed stay. */
export function setTier(cart: Cart, tier: PriceTier): Cart {
  const lines = new Map<string, CartLine>();
  for (const line of cart.lines) {
    const { part, ownPrice } = line;
    const moved =
      part && ownPrice === undefined
        ? { ...line, key: partKey(part, tier), tier, unitPrice: tierPrice(part, tier) }
        : line;
    const same = lines.get(moved.key);
    lines.set(moved.key, same ? { ...same, qty: same.qty + moved.qty } : moved);
  }
  return changed(cart, { lines: [...lines.values()], tier });
}

/** Sets the customer. Without one, nothing can be left unpaid. */
export function setCustomer(cart: Cart, customer: PickedCustomer | undefined): Cart {
  const tender = customer ? cart.tender : tenders.withCredit(cart.tender, false);
  return changed({ ...cart, tender }, { customer });
}

export function setDiscount(cart: Cart, discount: Discount): Cart {
  return changed(cart, { discount });
}

export function toggleMethod(cart: Cart, method: PaymentMethod): Cart {
  return { ...cart, tender: tenders.toggleMethod(cart.tender, method, cartAmounts(cart).total) };
}

export function toggleCredit(cart: Cart): Cart {
  return { ...cart, tender: tenders.withCredit(cart.tender, !cart.tender.onCredit) };
}

export function setMethodAmount(cart: Cart, method: PaymentMethod, amount: TypedNumber): Cart {
  return { ...cart, tender: tenders.withMethodAmount(cart.tender, method, amount) };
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
  return { ...next, tender: tenders.followDue(next.tender, cartAmounts(next).total) };
}
