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

/** What one customer buys at the counter. Every operation gives a new cart; one that makes no sense gives the same. */
export interface Cart {
  /** The sale's, once it is recorded. */
  readonly id: string;
  readonly lines: readonly CartLine[];
  /** What parts are added at. */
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
  /** Of one: what the part costs at the tier, what is asked for the used device, or what was typed. */
  readonly unitPrice: number;
  /** Nothing for what is no part of the shop. */
  readonly part: PartSummary | undefined;
  /** There is one of it. */
  readonly usedDevice?: UsedDevice;
  /** A price for this customer, in place of the usual one. */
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

/** The cart of the next customer, at the same tier. */
export function renewed({ currency, tier }: Cart): Cart {
  return emptyCart(newId(), currency, tier);
}

export function priceOf({ ownPrice, unitPrice }: CartLine): number {
  return ownPrice ?? unitPrice;
}

/** Whether the price of something is typed when it is sold. */
export function isOpenPrice({ part, usedDevice }: Partial<Pick<CartLine, 'part' | 'usedDevice'>>): boolean {
  return usedDevice ? !usedDevice.askingPrice : part?.priceMode === 'open';
}

/** Whether somebody has typed another price than the usual one. What has no fixed price has none to differ from. */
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

/** The line that a part has, or would get. */
export const partKey = (part: Pick<PartSummary, 'id'>, tier: PriceTier) => `part:${part.id}:${tier}`;

export function lineOf(cart: Cart, key: string): CartLine | undefined {
  return cart.lines.find((line) => line.key === key);
}

export function addPart(cart: Cart, part: PartSummary, qty = 1): Cart {
  if (qty < 1) return cart;
  const { tier } = cart;
  const key = partKey(part, tier);
  // What is in the cart already was read when it came in: its stock may have changed since.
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

/** What its line is called, on the screen and on the receipt. */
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

/** Whether there are so many more of the part than the cart holds already. What nobody counts never runs out. */
export function hasStockFor({ lines }: Cart, part: PartSummary, qty = 1): boolean {
  const inCart = sumOf(
    lines.filter((line) => line.part?.id === part.id),
    (line) => line.qty,
  );
  return !part.trackStock || availableQty(part) - inCart >= qty;
}

/** For what is no part of the shop, such as an adapter from next door. */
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

/** A line of which there is less than one is gone. */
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

/** Gives a line another price; without one, a part costs again what it does at its tier, and a device what is asked for it. */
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

/** Sells at another tier, also what is in the cart already; but prices that somebody has typed stay. */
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

/** Nobody owes what is left once there is no customer. */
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
