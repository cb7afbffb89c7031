import { sumOf } from '#core/data/group-by.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { NewSale } from '../new-sale.ts';
import { type Cart, cartAmounts, isPriceChanged, leftToPay, priceOf } from './cart.ts';

/** Turns a cart without issues into the sale to record. */
export function saleOf(cart: Cart): NewSale {
  const { id, customer, tier, currency, discount, lines } = cart;
  return {
    id,
    customerId: customer?.id ?? null,
    priceTier: tier,
    currency,
    ...discount,
    discountAmount: discount.discountPercentBp === null ? discount.discountAmount : 0,
    lines: lines.map((line) => ({
      partId: line.part?.id ?? null,
      ...(line.usedDevice && { usedDeviceId: line.usedDevice.id }),
      name: line.name,
      qty: line.qty,
      unitPrice: priceOf(line),
      priceTier: line.tier,
      priceOverridden: isPriceChanged(line),
    })),
    tenders: tendersOf(cart),
  };
}

function tendersOf(cart: Cart): NewSale['tenders'] {
  const tenders = cart.tender.amounts.flatMap(({ method, amount }) => {
    const paid = numberIn(amount) ?? 0;
    return paid > 0 ? [{ method, amount: paid }] : [];
  });
  const last = tenders.at(-1);
  if (!last || leftToPay(cart) !== 0) return tenders;
  // The sum that was shown can differ from the total by some centimes.
  const others = sumOf(tenders.slice(0, -1), ({ amount }) => amount);
  return [...tenders.slice(0, -1), { ...last, amount: cartAmounts(cart).total - others }];
}
