import type { NewSale, NewSaleLine } from '../data/new-sale.ts';

interface Facts extends Omit<Partial<NewSale>, 'lines'> {
  /** One piece each, at its usual price, but for what they say. */
  readonly lines?: readonly (Partial<NewSaleLine> & Pick<NewSaleLine, 'unitPrice'>)[];
}

/** A sale, for tests: one article of 500 that nobody has paid yet, but for what the facts say. */
export function someSale({ lines = [{ unitPrice: 500 }], ...facts }: Facts = {}): NewSale {
  return {
    id: 's',
    customerId: null,
    priceTier: 'retail',
    currency: 'DZD',
    discountAmount: 0,
    discountPercentBp: null,
    tenders: [],
    ...facts,
    lines: lines.map((line) => ({
      partId: null,
      name: 'Article',
      qty: 1,
      priceTier: 'retail',
      priceOverridden: false,
      ...line,
    })),
  };
}
