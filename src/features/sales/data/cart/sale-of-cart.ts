/*
 * Flattens a cart into the record of a sale: articles become ids, each line gets the price that
 * counts for it, and the tender becomes a list of payments. The sale keeps the cart's id, by which
 * a kept copy is later recognised as sold.
 */
import { numberIn } from '#core/money/typed-number.ts';
import type { NewSale } from '../new-sale.ts';
import { type Cart, isPriceChanged, priceOf } from './cart.ts';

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

function tendersOf({ tender }: Cart): NewSale['tenders'] {
  return tender.amounts.flatMap(({ method, amount }) => {
    // Methods that pay nothing are left out, so a sale wholly on credit has no tenders.
    const paid = numberIn(amount) ?? 0;
    return paid > 0 ? [{ method, amount: paid }] : [];
  });
}
