import type { NewSale, NewSaleLine } from '../data/new-sale.ts';

interface Facts extends Omit<Partial<NewSale>, 'lines'> {
  /** Lines of one piece at the usual price, unless they say otherwise. */
  readonly lines?: readonly (Partial<NewSaleLine> & Pick<NewSaleLine, 'unitPrice'>)[];
}

/** A sale for tests. Without further facts, it sells one article for 500 that is not paid. */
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
